/*
 * Drives the question panel by clicks and keys and checks what reaches its callbacks. The first
 * test walks through three questions under fake timers, since a single choice moves on only after
 * a delay. The second refuses with and without typed words, and the last one counts the dots of a
 * very long list.
 */
import { act, fireEvent, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { noop } from "#/base/noop";
import { Confirmations } from "#/pages/kit/confirmation";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { AskUserQuestion } from "./ask-user-question";

test("answers go out in the order of the questions, as they were chosen and written", async () => {
  vi.useFakeTimers();
  const onAnswer = vi.fn(async () => {});
  renderInEnglish(
    <AskUserQuestion
      questions={[
        {
          question: "Who?",
          options: [{ label: "A friend" }, { label: "A child" }],
        },
        {
          question: " ",
          options: [{ label: "Books" }, { label: "Games" }, { label: "Tea" }],
          multiSelect: true,
        },
        { question: "How much?" },
      ]}
      onChoose={noop}
      onAnswer={onAnswer}
      onCancel={async () => {}}
    />,
  );
  const choose = (name: RegExp) => fireEvent.click(screen.getByLabelText(name));
  const submit = () => fireEvent.click(screen.getByText("Submit Answers"));

  choose(/A child/);
  // The panel waits 300 ms after a single choice, so the second question is on screen only from
  // here on.
  await act(() => vi.advanceTimersByTimeAsync(300));
  // A second click on a chosen box takes it back: Games drops out, while Tea and Books keep the
  // order of their clicks.
  for (const name of [/Tea/, /Books/, /Games/, /Games/]) choose(name);
  // Nobody knows when several choices are enough, so one goes on by oneself.
  fireEvent.click(screen.getByLabelText("Who?"));
  // From the first question the search looks at 2, 3, 1 and stops at 3, as 2 has its answer.
  fireEvent.click(screen.getByText("1 unanswered"));
  choose(/Other/);
  const field = screen.getByPlaceholderText("Type your answer...");
  // Blank words don't count as an answer, so the submit button stays disabled.
  fireEvent.change(field, { target: { value: "  " } });
  submit();
  expect(onAnswer).not.toHaveBeenCalled();
  fireEvent.change(field, { target: { value: "about 30 " } });
  fireEvent.keyDown(field, { key: "Enter", keyCode: 229 }); // an input method takes a word
  expect(onAnswer).not.toHaveBeenCalled();
  const goesElsewhere = fireEvent.keyDown(field, { key: "Enter" });
  expect(goesElsewhere).toBe(false); // or it would begin a line in the field that has the focus next
  const answers = [
    { question: "Who?", answer: "A child" },
    { question: "Q2", answer: ["Tea", "Books"] },
    { question: "How much?", answer: "about 30 " },
  ];
  expect(onAnswer).toHaveBeenCalledExactlyOnceWith(answers);
  // Lets the panel leave its busy state inside act, once the promise of onAnswer has ended.
  await act(() => vi.advanceTimersByTimeAsync(0));
});

test("a question is refused at once, unless somebody has written an answer of their own", async () => {
  const onCancel = vi.fn(async () => {});
  renderInEnglish(
    <>
      <AskUserQuestion
        questions={[{ question: "Who?" }]}
        onChoose={noop}
        onAnswer={async () => {}}
        onCancel={onCancel}
      />
      <Confirmations />
    </>,
  );
  // The key is pressed on a radio button and bubbles up to the panel, which handles it.
  const refuse = () => act(async () => fireEvent.keyDown(screen.getByLabelText(/Other/), { key: "Escape" }));
  await refuse();
  expect(onCancel).toHaveBeenCalledOnce();

  fireEvent.click(screen.getByLabelText(/Other/));
  fireEvent.change(screen.getByPlaceholderText("Type your answer..."), { target: { value: "A cat" } });
  await refuse();
  expect(onCancel).toHaveBeenCalledOnce();
  await act(async () => fireEvent.click(screen.getByText("Discard")));
  expect(onCancel).toHaveBeenCalledTimes(2);
});

test("of thousands of questions, those have a dot for which there is room", () => {
  const questions = Array.from({ length: 3000 }, () => ({ question: "Who?" }));
  renderInEnglish(
    <AskUserQuestion
      questions={questions}
      onChoose={noop}
      onAnswer={async () => {}}
      onCancel={async () => {}}
    />,
  );
  // This is a check by itself, as getByText throws when nothing matches.
  screen.getByText("3000 unanswered");
  expect(screen.getAllByLabelText("Who?").length).toBeLessThan(200);
});
