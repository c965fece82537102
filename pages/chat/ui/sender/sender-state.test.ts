/*
 * Runs the sender's reducer over sequences of events and checks what a message would carry,
 * whether it can be sent and whether the attachments show. The tests start from an empty state or
 * a spread of it, fold events over it and read the result through the module's own helpers.
 * Leaving and reopening a conversation is played by handing one state's text and files to
 * `openSender`.
 */
import { expect, test } from "vitest";
import type { AttachmentRef } from "#/pages/client/records/part";
import type { Upload, UploadState } from "#/pages/client/uploads/upload-queue";
import {
  attachedFiles,
  canSend,
  filesOf,
  isPanelShown,
  messageOf,
  openSender,
  reduceSender,
  type SenderEvent,
  type SenderState,
} from "./sender-state";
import type { Slot } from "./slot-template";

const nothing = openSender({ text: "", attachments: [] });
const after = (state: SenderState, ...events: readonly SenderEvent[]) => events.reduce(reduceSender, state);

const uploadOf = (name: string, state: UploadState): Upload => ({
  id: name,
  file: new File(["x"], name, { type: "text/plain" }),
  state,
});
const done = uploadOf("done.txt", { kind: "done", result: "https://files.test/done.txt" });
const halfway = uploadOf("half.txt", { kind: "uploading", percent: 50 });
const failed = uploadOf("failed.txt", { kind: "failed" });
const lake: AttachmentRef = { url: "https://files.test/lake.png", name: "Lake" };
const hill: AttachmentRef = { url: "https://files.test/hill.png" };
const local: AttachmentRef = { path: "/home/a.png", type: "image/png" };

// No row sets `isPanelOpen`, so where the panel shows, a failed upload or an example's files alone
// have forced it.
test.each<{ name: string; state: Partial<SenderState>; sendable: boolean; opensPanel?: boolean }>([
  { name: "nothing", state: {}, sendable: false },
  { name: "only spaces", state: { text: " \n" }, sendable: false },
  { name: "a file without a word", state: { uploads: [done] }, sendable: false },
  { name: "a text with a file", state: { text: "a", uploads: [done] }, sendable: true },
  { name: "a file on its way", state: { text: "a", uploads: [done, halfway] }, sendable: false },
  { name: "a failed file", state: { text: "a", uploads: [failed] }, sendable: false, opensPanel: true },
  {
    name: "an example's file",
    state: { text: "a", example: { text: "a", attachments: [lake] } },
    sendable: true,
    opensPanel: true,
  },
])("$name can be sent: $sendable", ({ state, sendable, opensPanel = false }) => {
  expect(canSend({ ...nothing, ...state })).toBe(sendable);
  expect(isPanelShown({ ...nothing, ...state })).toBe(opensPanel);
});

test("a message takes each file once, by its address or its path", () => {
  // The first prefill has no text, so its files join the references, where lake counts once and
  // ends up with the later `display`. The second has text and becomes the example: lake and the
  // uploaded file are there already, which leaves it hill.
  const state = after(
    { ...nothing, text: " Look " },
    { kind: "uploads-changed", uploads: [done] },
    { kind: "prefilled", prefill: { attachments: [lake, local, { ...lake, display: "inline" }] } },
    {
      kind: "prefilled",
      prefill: { text: " Look ", attachments: [hill, lake, { url: "https://files.test/done.txt" }] },
    },
  );
  expect(filesOf(state.example)).toEqual([hill]);
  // Spaces around the text are kept. Of each file only the address, or else the path, and
  // `display` go out; names and types stay behind.
  expect(messageOf(state)).toEqual({
    text: " Look ",
    attachments: [
      { url: "https://files.test/done.txt" },
      { url: lake.url, display: "inline" },
      { path: local.path },
      { url: hill.url },
    ],
  });
});

test("another example takes the place of the first one's text and files, and of nothing else", () => {
  const state = after(
    { ...nothing, text: "mine", references: [local] },
    { kind: "prefilled", prefill: { text: "Draw a lake", attachments: [lake] } },
    { kind: "prefilled", prefill: { text: "Draw a hill", attachments: [hill] } },
  );
  expect(state).toMatchObject({ text: "Draw a hill", references: [local] });
  expect(filesOf(state.example)).toEqual([hill]);
  // Closing has to empty the example's files as well, since they alone would keep the panel
  // showing. The references stay attached.
  const closed = after(state, { kind: "panel-toggled" });
  expect([isPanelShown(closed), closed.references, filesOf(closed.example)]).toEqual([false, [local], []]);
});

test("an agent's example goes with the agent, also while another sender shows, unless it has been changed", () => {
  const prefill = { text: "Draw a lake", attachments: [lake], exampleOf: "painter" };
  const chosen = after({ ...nothing, references: [local] }, { kind: "prefilled", prefill });
  // The saved attachments are local and lake, and lake is the example's, too. `openSender` keeps
  // it out of the references; otherwise it would outlive the example.
  const later = openSender({ text: chosen.text, ...attachedFiles(chosen) });
  expect(after(later, { kind: "agent-chosen", agentId: "painter" })).toEqual(later);
  // No agent differs from painter just as another agent does, and the text is still the example's
  // word for word, so text and lake both go.
  const gone = after(later, { kind: "agent-chosen", agentId: undefined });
  expect([gone.text, messageOf(gone).attachments]).toEqual(["", [{ path: local.path }]]);

  const own = after(later, { kind: "text-changed", text: "Draw a lake at night" });
  expect(after(own, { kind: "agent-chosen", agentId: "poet" })).toEqual(own);
  // The changed text kept lake when the agent changed, but lake is still held as the example's
  // file, so the next example puts hill in its place.
  const next = after(own, {
    kind: "prefilled",
    prefill: { text: "A hill", attachments: [hill], exampleOf: "poet" },
  });
  expect(messageOf(next).attachments).toEqual([{ path: local.path }, { url: hill.url }]);
});

test("a message that comes back takes the place of nothing", () => {
  const example = { text: "A hill", attachments: [hill] };
  // The returned text goes first, with a blank line before what was written since. Its file joins
  // the references, so the example keeps hill.
  const since = { ...nothing, text: "Another", references: [local], example };
  const prefill = { text: "Look", attachments: [lake], isReturned: true };
  expect(after(since, { kind: "prefilled", prefill })).toMatchObject({
    text: "Look\n\nAnother",
    references: [local, lake],
    example,
  });
});

test("uploads that ended come back as files of the cloud, and others as the files they were", () => {
  const left = { ...nothing, text: "draft", uploads: [done, halfway, failed], references: [local] };
  const { attachments, unfinishedFiles } = attachedFiles(left);
  expect(openSender({ text: left.text, attachments }).references).toEqual([
    { url: "https://files.test/done.txt", name: "done.txt", type: "text/plain", size: 1 },
    local,
  ]);
  expect(unfinishedFiles).toEqual([halfway.file, failed.file]);
});

test("an agent's sample message is sent as it is filled in, and gives way to what the user writes or says", () => {
  const slots: readonly Slot[] = [
    { kind: "text", value: "Draw " },
    { kind: "input", value: "", placeholder: "what" },
    { kind: "text", value: "." },
  ];
  // Offering slots leaves `text` empty; the message then falls back to the joined pieces.
  const offered = after(nothing, { kind: "slots-offered", slots });
  expect([offered.text, messageOf(offered).text]).toEqual(["", "Draw ."]);
  // Filling a place writes the whole joined message into `text`, and that is what makes later
  // offers leave it alone.
  const filled = after(offered, { kind: "slot-filled", index: 1, value: "a fox" });
  // The language has changed.
  expect(after(filled, { kind: "slots-offered", slots })).toEqual(filled);
  // The agent is gone.
  expect(after(filled, { kind: "slots-offered", slots: [] })).toEqual({ ...filled, slots: [] });
  expect(messageOf(filled).text).toBe("Draw a fox.");
  // The cursor stands at the end of `text`. For the untouched sample that is position 0 of an
  // empty text, so the sample's words are dropped; the filled one goes on.
  const dictate = ({ text: value }: SenderState): SenderEvent => {
    const end = { start: value.length, end: value.length, value };
    return { kind: "dictated", transcript: "And a hen", selection: end };
  };
  expect([offered, filled].map((state) => after(state, dictate(state)).text)).toEqual([
    "And a hen",
    "Draw a fox. And a hen",
  ]);
  const own = after(filled, { kind: "slots-released" }, { kind: "text-changed", text: "Write" });
  expect(after(own, { kind: "slots-offered", slots })).toMatchObject({ text: "Write", slots: [] });
});
