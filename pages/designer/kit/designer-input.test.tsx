/*
 * Tests how text fields show, hold back and write what is typed, by sending DOM events to rendered
 * inputs. `fireEvent.input` stands for typing, and a plain `change` event for the end of an entry.
 * The last test goes through a cell and adds fake timers, since writes there also depend on time.
 */
import { act, fireEvent, render, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { DesignerInput } from "./designer-input";
import { LocalizedTextInput } from "./localized-text-input";
import { ReplacedTextContext } from "./replaced-text";

// A one-line `<input>` strips line breaks from its value, so the text survives only if the field
// is a `<textarea>`.
test("a text keeps its lines when somebody edits it where there is room for one", () => {
  const write = vi.fn();
  render(<DesignerInput value={"Dear all,\nthank you"} onChange={write} />);
  const field = screen.getByRole<HTMLTextAreaElement>("textbox");
  fireEvent.change(field, { target: { value: `${field.value}!` } });
  expect(write).toHaveBeenLastCalledWith("Dear all,\nthank you!");
});

// Each row gives the text, how many characters show before focus, and whether focus brings the
// whole text. The third has only 30,000 characters but is cut to 300, so length alone does not
// decide.
test.each([
  ["whole while somebody edits it", "a".repeat(100_000), 5000, true],
  ["never whole when it is too long for that", "a".repeat(3_000_000), 5000, false],
  ["never whole when browsers take a second to draw it", "بسم".repeat(10_000), 300, false],
])("a long text stands in its field %s", (_, text, seen, isEdited) => {
  const write = vi.fn();
  renderInEnglish(<DesignerInput value={text} onChange={write} />);
  const field = screen.getByRole<HTMLInputElement>("textbox");
  expect([field.value.length, field.readOnly]).toEqual([seen, true]);
  fireEvent.focus(field);
  expect([field.value === text, field.readOnly]).toEqual([isEdited, !isEdited]);
  // Nothing was typed, so neither the change nor the blur may write: otherwise the cut text could
  // replace the whole one.
  fireEvent(field, new Event("change"));
  fireEvent.blur(field);
  expect([field.value.length, write.mock.calls]).toEqual([seen, []]);
});

test("what somebody else has entered while the user typed is told when the user's text takes its place", () => {
  const told = vi.fn();
  const field = (value: string) => (
    <ReplacedTextContext value={(text) => told(text)}>
      <DesignerInput value={value} onCommit={() => {}} />
    </ReplacedTextContext>
  );
  const { container, rerender } = render(field("Mail"));
  const input = container.querySelector("input")!;
  const enter = (text: string) => fireEvent.input(input, { target: { value: text } });
  enter("Letters");
  fireEvent(input, new Event("change"));
  // The value that comes back is the one the user has just entered, so nobody else's text was
  // lost.
  rerender(field("Letters"));
  expect(told).not.toHaveBeenCalled();

  // Here the value changes between typing and the change event, so entering "Post" replaces a text
  // the user has not seen.
  enter("Post");
  rerender(field("By somebody else"));
  fireEvent(input, new Event("change"));
  expect(told).toHaveBeenCalledExactlyOnceWith("By somebody else");
});

test("a title that is still being typed is written now and then, and taken back with the rest", () => {
  vi.useFakeTimers();
  const title$ = cell<string | undefined>("Mail");
  renderInEnglish(<LocalizedTextInput commits text$={title$} />);
  const input = screen.getByRole<HTMLInputElement>("textbox");
  const type = (typed: string) => {
    fireEvent.input(input, { target: { value: typed } });
    act(() => void vi.advanceTimersByTime(300));
  };
  fireEvent.focus(input);
  for (const typed of ["Mails", "Mails a", "Mails an", ""]) type(typed);
  // The cell lags behind the field: it holds an earlier state of the typing, not the empty text.
  // Escape then has to undo that write as well as the typing.
  expect([title$.peek(), input.value]).toEqual(["Mails a", ""]);
  fireEvent.keyDown(input, { key: "Escape" });
  expect([title$.peek(), input.value]).toEqual(["Mail", "Mail"]);

  // Typing ends where it began. Leaving the field must still put "Mail" in the cell, even if
  // "Mails" or "Mails a" was written on the way.
  fireEvent.focus(input);
  for (const typed of ["Mails", "Mails a", "Mail"]) type(typed);
  fireEvent.blur(input);
  expect(title$.peek()).toBe("Mail");
});
