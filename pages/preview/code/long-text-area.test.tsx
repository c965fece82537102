/*
 * Renders the long field and the code editor, and checks which of field, editor and plain display
 * a text gets, both at first and after it has changed.
 */
import { fireEvent, waitFor } from "@testing-library/react";
import { useState } from "react";
import { expect, test } from "vitest";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { CodeEditor } from "./code-editor";
import { LongTextArea } from "./long-text-area";

const long = "بسم ".repeat(25_000);

test("a field gets no text that it would take seconds to draw, and keeps who writes one", async () => {
  // Hands back what was written as the new value, as a form does.
  const Editing = ({ text }: { readonly text: string }) => {
    const [value, setValue] = useState(text);
    return <LongTextArea aria-label="Prompt" autoFocus value={value} onChange={setValue} />;
  };
  const { container, rerender, unmount } = renderInEnglish(<Editing text={long} />);
  const field = () => container.querySelector("textarea");
  expect(field()).toBeNull();
  // The editor's module is loaded on demand, and a long text waits for its turn, so the content
  // comes later.
  const editor = await waitFor(() => {
    const content = container.querySelector(".cm-content");
    expect(content).not.toBeNull();
    return content!;
  });
  // A press ends the mode in which Tab just moves the focus. From here on Tab would indent, were
  // the editor not told that it is a field.
  fireEvent.pointerDown(editor);
  expect(fireEvent.keyDown(editor, { key: "Tab", keyCode: 9 })).toBe(true); // it leads to the next field, as in others
  // The new key starts afresh. Otherwise the field would remember that its text was long and
  // remain an editor.
  rerender(<Editing key="own" text="" />);
  const own = field()!;
  fireEvent.change(own, { target: { value: long } });
  expect(field()).toBe(own);
  unmount();
});

test("marks without end on a letter are only shown: an editor would look for its end forever", () => {
  const isEdited = (text: string, former = text) => {
    // With no former text the first render decides; with one, the change does.
    const viewOf = (shown: string) => <CodeEditor label="Text" text={shown} />;
    const { container, rerender, unmount } = renderInEnglish(viewOf(former));
    rerender(viewOf(text));
    const isEditor = container.querySelector("[role=status]") === null; // no note about it
    unmount();
    return isEditor;
  };
  const endless = `a${"\u0301".repeat(30_000)}`;
  expect([isEdited(endless), isEdited(endless, "others write it later")]).toEqual([false, false]);
  // Taken apart, "ệ" is a letter with two marks, far from the eight in a row that count as a pile.
  expect(isEdited("Việt Nam ".repeat(10_000).normalize("NFD"))).toBe(true);
});
