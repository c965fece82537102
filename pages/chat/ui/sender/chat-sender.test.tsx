/*
 * Runs the sender in a rendered page and checks what it sends, what it keeps and what goes on
 * without it. One helper renders it, types, presses Enter and switches conversations by rendering
 * again with another id; drafts are read back from the session storage. Requests that never settle
 * hold uploads open, so a test can see them outlast a change of place or conversation. The last
 * test draws a form of slots by itself.
 */
import { fireEvent, screen } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { noop } from "#/base/noop";
import { replaceDeployment } from "#/pages/client/deployment";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { ChatSender } from "./chat-sender";
import type { SenderMessage } from "./sender-state";
import { SlotForm } from "./slot-form";
import type { Slot } from "./slot-template";

function openSender(onSend: (message: SenderMessage) => boolean) {
  const sender = (conversationId?: string) => (
    <ChatSender conversationId={conversationId} onSend={onSend} onStop={() => {}} />
  );
  const { getByRole, rerender } = renderInEnglish(sender());
  // Looked up at each use, since another conversation may bring another element.
  const field = () => getByRole("textbox") as HTMLTextAreaElement;
  return {
    field,
    write: (value: string) => fireEvent.change(field(), { target: { value } }),
    press: (event: KeyboardEventInit) => fireEvent.keyDown(field(), { key: "Enter", keyCode: 13, ...event }),
    openConversation: (id?: string) => rerender(sender(id)),
  };
}

test("Enter sends, unless it ends a line or belongs to an input method", () => {
  const onSend = vi.fn(() => true);
  const { field, write, press } = openSender(onSend);
  write("你好");
  // Either sign of a composition is enough: the flag with 229, the flag with the plain 13 of
  // Enter, or 229 alone.
  press({ isComposing: true, keyCode: 229 });
  press({ isComposing: true });
  press({ keyCode: 229 }); // Safari has ended the composition already
  press({ shiftKey: true });
  expect(onSend).not.toHaveBeenCalled();
  press({});
  expect(onSend).toHaveBeenCalledExactlyOnceWith({ text: "你好", attachments: [] });
  expect(field().value).toBe("");
});

test("what was not sent stays with its conversation", () => {
  let isTaken = false;
  // Read at each press, so setting it later makes the same sender accept what it refused before.
  const { field, write, press, openConversation } = openSender(() => isTaken);
  write("for a new one");
  press({});
  expect(field().value).toBe("for a new one");

  openConversation("a");
  expect(field().value).toBe("");
  write("for a");
  openConversation();
  expect(field().value).toBe("for a new one");
  // A conversation without an id stores its draft under __new__, so the two texts lie side by
  // side.
  expect(Object.entries(sessionStorage)).toEqual([
    ["zavik.chat.input-draft.__new__", "for a new one"],
    ["zavik.chat.input-draft.a", "for a"],
  ]);

  isTaken = true;
  press({});
  openConversation("a");
  press({});
  expect([field().value, sessionStorage.length]).toEqual(["", 0]);
});

test("a very long draft is stored before the page can go, and never after it was sent", () => {
  vi.useFakeTimers();
  const { write, press } = openSender(() => true);
  // Five letters ten thousand times make the 50,000 looked for below. No timer is advanced before
  // the page hides, so storing can't wait for one.
  write("long ".repeat(10_000));
  vi.spyOn(document, "visibilityState", "get").mockReturnValue("hidden");
  document.dispatchEvent(new Event("visibilitychange"));
  expect(sessionStorage.getItem("zavik.chat.input-draft.__new__")).toHaveLength(50_000);

  write("longer ".repeat(10_000));
  press({});
  // A save still waiting for its time would run now and bring the sent draft back.
  vi.runAllTimers();
  expect(sessionStorage.length).toBe(0);
});

test("uploads and a recording go on while the sender moves to another place of the page", async () => {
  vi.stubGlobal("fetch", () => new Promise(() => {}));
  vi.stubGlobal("navigator", { mediaDevices: { getUserMedia: () => new Promise(() => {}) } });
  const sender = <ChatSender conversationId={undefined} onSend={() => true} onStop={() => {}} />;
  // Another element type makes React drop the old sender and mount a new one, so what goes on must
  // live outside the component.
  const place = (Place: "header" | "footer") => <Place>{sender}</Place>;
  const { container, getByRole, rerender, unmount } = renderInEnglish(place("header"));
  const files = [new File(["tea"], "notes.txt")];
  fireEvent.change(container.querySelector("input[type=file]")!, { target: { files } });
  fireEvent.click(getByRole("button", { name: "Voice input" }));
  rerender(place("footer"));
  getByRole("progressbar", { name: "notes.txt" });
  const nextTask = () => new Promise((resolve) => setTimeout(resolve)); // by then what nobody holds has ended
  await nextTask();
  getByRole("button", { name: "Cancel voice input" });
  fireEvent.click(getByRole("button", { name: "Remove notes.txt" }));
  unmount();
  await nextTask();
});

test("an upload goes on while another conversation is open", async () => {
  vi.stubGlobal("fetch", () => new Promise(() => {}));
  onTestFinished(replaceDeployment({ endpoints: { PROD: { merixApiURL: "https://a.test" } } }));
  const { openConversation } = openSender(() => true);
  openConversation("a");
  const files = [new File(["tea"], "notes.txt")];
  fireEvent.change(document.querySelector("input[type=file]")!, { target: { files } });
  // Going away and back, with a task after each step, gives an upload that nobody holds the time
  // to end.
  for (const id of ["b", "a"]) {
    openConversation(id);
    await new Promise((resolve) => setTimeout(resolve));
  }
  screen.getByRole("progressbar", { name: "notes.txt" });
  fireEvent.click(screen.getByRole("button", { name: "Remove notes.txt" }));
});

test("a sample message of hundreds of places shares out how much it offers in all of them", () => {
  const options = Array.from({ length: 300 }, (_, index) => `${index}`);
  const slots = Array.from({ length: 300 }, (): Slot => ({
    kind: "select",
    value: "0",
    placeholder: "",
    options,
  }));
  const { container } = renderInEnglish(
    <SlotForm slots={slots} onFill={noop} lastField={{ current: null }} onRelease={noop} onSend={noop} />,
  );
  // Were each of the 300 places to list its 300 options, there would be 90,000; the bound leaves
  // under 50 for each on average.
  expect(container.querySelectorAll("option").length).toBeLessThan(15_000);
});
