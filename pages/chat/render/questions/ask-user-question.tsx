/*
 * Shows one question at a time and holds the choices for the whole list, which go out together
 * once no question is open. A choice comes up from the question on screen, is stored at the index
 * of that question and is told to the owner. A single choice then starts a timer that moves on,
 * and any move or later change clears it. Answering and cancelling share one busy state, so
 * neither can begin while the other runs.
 */
import { type KeyboardEvent, useEffect, useRef, useState } from "react";
import type { AskUserQuestionAnswer, AskUserQuestionItem } from "#/pages/client/records/part";
import { Button } from "#/pages/kit/button";
import { IconButton } from "#/pages/kit/icon-button";
import { isComposing } from "#/pages/kit/is-composing";
import { useDiscard } from "#/pages/kit/use-leave-draft";
import { useTranslate } from "#/pages/kit/use-translate";
import { type Choice, isAnswered, noChoice, otherChoice, toAnswer, toQuestion } from "./question-answers";
import { QuestionChoices } from "./question-choices";
import styles from "./ask-user-question.module.css";

interface AskUserQuestionProps {
  /** At least one. */
  readonly questions: readonly AskUserQuestionItem[];
  /** What was chosen before. */
  readonly choices?: readonly Choice[] | undefined;
  /**
   * Gets the whole list after each change, typed letters included, so an owner that keeps it can
   * hand it back as `choices`.
   */
  readonly onChoose: (choices: readonly Choice[]) => void;
  /** Gets one answer for each question, in their order. The panel waits until it ends, and leaves failures to it. */
  readonly onAnswer: (answers: readonly AskUserQuestionAnswer[]) => Promise<unknown>;
  readonly onCancel: () => Promise<unknown>;
}

/** For how long one sees what one has chosen before the next question comes. */
const advanceMs = 300;

/** There is no room for more. */
const mostDots = 100;

/** Asks what the assistant wants to know, one question at a time. */
export function AskUserQuestion({
  questions: asked,
  choices: former,
  onChoose,
  onAnswer,
  onCancel,
}: AskUserQuestionProps) {
  const t = useTranslate();
  // Read once, when the panel mounts. Later changes of the props are ignored, so an index means
  // the same question in both lists.
  const [questions] = useState(() => asked.map(toQuestion));
  // Former choices must match the questions one to one, since both lists are read by the same
  // index.
  const [choices, setChoices] = useState<readonly Choice[]>(() => former ?? questions.map(() => noChoice));
  const [current, setCurrent] = useState(0);
  const [busy, setBusy] = useState<"answering" | "cancelling">();
  const panel = useRef<HTMLElement>(null);
  const advance = useRef<ReturnType<typeof setTimeout>>(undefined);

  const question = questions[current]!;
  const remaining = choices.filter((choice) => !isAnswered(choice)).length;
  const total = questions.length;

  // Clears the timer even when the index is out of range, so a move by hand is never followed by a
  // late automatic one. After the last question nothing happens.
  function show(index: number): void {
    clearTimeout(advance.current);
    if (index < 0 || index >= total) return;
    setCurrent(index);
  }

  /** The first after this one that has no answer yet, beginning anew at the end. */
  function showNextOpen(): void {
    // With three questions and the second on screen this gives 2, 0, 1: the current one is looked
    // at last.
    const indexes = questions.map((_, index) => (current + 1 + index) % total);
    // Something is always found, because both callers need `remaining` to be above zero.
    show(indexes.find((index) => !isAnswered(choices[index]!))!);
  }

  // The keys go on in the question that has come.
  const shown = useRef(current);
  useEffect(() => {
    // The two are equal on the first run, so the panel doesn't take the focus when it appears.
    if (shown.current !== current) panel.current?.querySelector("input")?.focus();
    shown.current = current;
  }, [current]);
  useEffect(() => () => clearTimeout(advance.current), []);

  function setChoice(choice: Choice): void {
    // Compares the arrays themselves: typing passes the same `chosen` on, while `choose` makes a
    // new one. Without this, typed letters would count as a new choice.
    const isChosen = choice.chosen !== choices[current]!.chosen;
    const next = choices.with(current, choice);
    setChoices(next);
    onChoose(next);
    clearTimeout(advance.current);
    // Several choices or an answer in own words may still be unfinished, so these wait for the
    // user to go on.
    if (isChosen && !question.multiSelect && !choice.chosen.includes(otherChoice)) {
      advance.current = setTimeout(() => show(current + 1), advanceMs);
    }
  }

  async function run(kind: "answering" | "cancelling", work: () => Promise<unknown>): Promise<void> {
    if (busy) return;
    setBusy(kind);
    await work();
    setBusy(undefined);
  }
  const answer = () =>
    run("answering", () => onAnswer(questions.map((each, index) => toAnswer(each, choices[index]!))));
  const refuse = () => void run("cancelling", onCancel);
  // Words stay in `otherText` after another option is chosen, so cancelling asks about them even
  // then.
  const ownWords = choices.map(({ otherText }) => otherText.trim()).filter(Boolean);
  const discard = useDiscard(ownWords.join("\n"), refuse);
  const cancel = () => (ownWords.length > 0 ? void discard() : refuse());

  /** After an answer in one's own words. */
  function goOn(): void {
    if (!isAnswered(choices[current]!)) return;
    if (remaining > 0) showNextOpen();
    else void answer();
  }

  function handleKey(event: KeyboardEvent): void {
    // Swallows the keys, so that nothing can be typed or pressed while the promise is pending.
    if (busy) return event.preventDefault();
    if (isComposing(event)) return;
    if (event.key === "Escape") cancel();
    else if (event.target instanceof HTMLInputElement && event.target.type === "text") {
      // Leaves the other keys to the field, where the arrows move the caret and not the question.
      if (event.key !== "Enter") return;
      // A held Enter goes on once. Its repeats are still swallowed below.
      if (!event.repeat) goOn();
    } else if (event.key === "ArrowLeft") show(current - 1);
    else if (event.key === "ArrowRight") show(current + 1);
    else return;
    // Reached only by keys that were handled here. Without it, left and right would also change
    // the choice among radio buttons.
    event.preventDefault();
  }

  // The key on `QuestionChoices` mounts it anew for each question, so its text field takes the
  // focus again and no input is carried over.
  return (
    <section ref={panel} className={styles.panel} aria-busy={busy !== undefined} onKeyDown={handleKey}>
      <header className={styles.head}>
        {t("askUserQuestion.progress", { current: current + 1, total })}
        {total > 1 && (
          <span className={styles.dots}>
            {questions.slice(0, mostDots).map((each, index) => (
              <button
                key={index}
                type="button"
                aria-label={each.question}
                aria-current={index === current ? "step" : undefined}
                data-answered={isAnswered(choices[index]!)}
                onClick={() => show(index)}
              />
            ))}
          </span>
        )}
        <IconButton
          label={t("askUserQuestion.cancel")}
          icon="i-hugeicons:cancel-01"
          busy={busy === "cancelling"}
          disabled={busy !== undefined}
          onClick={cancel}
        />
      </header>
      <QuestionChoices
        key={current}
        index={current}
        question={question}
        hasHeader={total > 1}
        choice={choices[current]!}
        onChange={setChoice}
      />
      <footer className={styles.foot}>
        {remaining > 0 && (
          <button type="button" className={styles.remaining} onClick={showNextOpen}>
            {t("askUserQuestion.remaining", { count: remaining })}
          </button>
        )}
        <Button
          variant="primary"
          icon="i-hugeicons:tick-02"
          disabled={remaining > 0 || busy !== undefined}
          busy={busy === "answering"}
          onClick={() => void answer()}
        >
          {t(total === 1 ? "askUserQuestion.submitAnswer" : "askUserQuestion.submitAnswers")}
        </Button>
      </footer>
    </section>
  );
}
