/*
 * Checks where a transcript goes when the sender that asked for it leaves before it arrives. The
 * microphone and the recognizer are fakes that answer without delay, so a test leaves between
 * calling `stop` and awaiting its promise.
 */
import { expect, test, vi } from "vitest";
import { senderDrafts } from "../sender/sender-drafts";
import { SenderVoiceInput } from "./sender-voice-input";

const recording = { clip: () => new Blob(["clip"]), listen: () => new Float32Array(1) };
const openInput = () =>
  new SenderVoiceInput("a", { open: async () => recording, transcribe: async () => "Tea" });

test("what was said in a conversation that was left meanwhile stands in its draft", async () => {
  senderDrafts.saveText("a", "First:");
  const input = openInput();
  const leave = input.speakTo({ field: { current: null }, dispatch: vi.fn(), occasion: 0 });
  await input.dictate({ start: 6, end: 6, value: "First:" });
  const recognized = input.stop();
  expect(input.hasClip).toBe(true);
  // Takes the listener away while the clip is still being recognized, which sends the transcript
  // to the draft.
  leave();
  await recognized;
  expect(senderDrafts.load("a").text).toBe("First: Tea");
  input.dispose();
  senderDrafts.clearAll();
});

test("another conversation that is begun meanwhile ends a recording, but loses nothing that was said", async () => {
  const input = openInput();
  const dispatch = vi.fn();
  const come = (occasion: number) => input.speakTo({ field: { current: null }, dispatch, occasion });
  const leave = come(0);
  const selection = { start: 0, end: 0, value: "" };
  await input.dictate(selection);
  const recognized = input.stop();
  leave();
  // A clip is on its way, so the new occasion cancels nothing.
  come(1);
  await recognized;
  expect(dispatch).toHaveBeenCalledExactlyOnceWith({ kind: "dictated", transcript: "Tea", selection });

  await input.dictate(selection);
  // Now a recording runs and there is no clip yet, so the change of occasion cancels it.
  come(2);
  expect(input.$.state$.peek().kind).toBe("idle");
  input.dispose();
});
