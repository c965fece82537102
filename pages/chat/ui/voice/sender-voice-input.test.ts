import { expect, test, vi } from "vitest";
import { senderDrafts } from "../sender/sender-drafts";
import { SenderVoiceInput } from "./sender-voice-input";

test("what was said in a conversation that was left meanwhile stands in its draft", async () => {
  senderDrafts.saveText("a", "First:");
  const recording = { clip: () => new Blob(["clip"]), listen: () => new Float32Array(1) };
  const input = new SenderVoiceInput("a", { open: async () => recording, transcribe: async () => "Tea" });
  const leave = input.speakTo({ field: { current: null }, dispatch: vi.fn(), occasion: 0 });
  await input.dictate({ start: 6, end: 6, value: "First:" });
  const recognized = input.stop();
  expect(input.hasClip).toBe(true);
  leave();
  await recognized;
  expect(senderDrafts.load("a").text).toBe("First: Tea");
  input.dispose();
  senderDrafts.clearAll();
});
