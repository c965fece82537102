/*
 * Takes a voice input through its steps with a microphone and a recognizer that answer only when a
 * test tells them to. `startInput` begins at once, so a test starts out waiting for the
 * microphone. The fake clock lets a minute pass in no time, and the signals that the fakes collect
 * show whether a step still holds something open.
 */
import { beforeEach, expect, test, vi } from "vitest";
import type { Recording } from "./microphone";
import { VoiceInput } from "./voice-input";

/** Answers when the test says so, and tells what was let go before. */
class Pending<Value> {
  signals: AbortSignal[] = [];
  /**
   * Belongs to the latest request, so `answer` needs an `ask` before it and can't reach an earlier
   * one.
   */
  #settle: { resolve: (value: Value) => void; reject: (error: Error) => void } | undefined;

  readonly ask = (signal: AbortSignal) => {
    this.signals.push(signal);
    return new Promise<Value>((resolve, reject) => void (this.#settle = { resolve, reject }));
  };

  async answer(value: Value | Error): Promise<void> {
    if (value instanceof Error) this.#settle!.reject(value);
    else this.#settle!.resolve(value);
    // Lets the code that awaits the answer run on, so that the new state can be checked right
    // after.
    await vi.advanceTimersByTimeAsync(0);
  }

  get isOpen(): boolean {
    return this.signals.some(({ aborted }) => !aborted);
  }
}

const clip = new Blob(["clip"]);
const recording: Recording = { clip: () => clip, listen: () => new Float32Array(1) };

function startInput() {
  const microphone = new Pending<Recording>();
  const speech = new Pending<string>();
  // The spy keeps the clips, so that a test can see that a retry sends the same one.
  const transcribe = vi.fn((_clip: Blob, signal: AbortSignal) => speech.ask(signal));
  const input = new VoiceInput({ open: microphone.ask, transcribe });
  const take = vi.fn();
  void input.start(take);
  return { microphone, speech, transcribe, input, take, kind: () => input.$.state$.value.kind };
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "warn").mockImplementation(() => {});
});

test("after a minute the recording ends by itself, and what was said arrives", async () => {
  const { microphone, speech, take, kind } = startInput();
  await microphone.answer(recording);
  await vi.advanceTimersByTimeAsync(59_999);
  expect(kind()).toBe("recording");
  // Completes the 60,000 ms after which the timer calls `stop`. Entering the next step aborts the
  // microphone's signal.
  await vi.advanceTimersByTimeAsync(1);
  expect([kind(), microphone.isOpen]).toEqual(["recognizing", false]);
  await speech.answer("hello");
  expect([kind(), take.mock.calls]).toEqual(["idle", [["hello"]]]);
});

test.each(["requesting-permission", "recording", "recognizing"])(
  "cancelled while %s, nothing goes on and nothing arrives",
  async (step) => {
    const { microphone, speech, input, take, kind } = startInput();
    if (step !== "requesting-permission") await microphone.answer(recording);
    if (step === "recognizing") void input.stop();
    expect(kind()).toBe(step);
    input.cancel();
    // Answers that come after the cancel must be dropped, because their signal is aborted by then.
    if (step === "requesting-permission") await microphone.answer(recording);
    if (step === "recognizing") await speech.answer("too late");
    // Would set off the recording's timer if the cancel had left it running.
    await vi.advanceTimersByTimeAsync(60_000);
    expect([kind(), microphone.isOpen, speech.isOpen, take.mock.calls]).toEqual(["idle", false, false, []]);
  },
);

test("a clip that was not recognized is sent again, and a refused microphone is asked for again", async () => {
  const { microphone, speech, transcribe, input, take, kind } = startInput();
  await microphone.answer(new Error("NotAllowedError"));
  // No clip is kept here, so the retry asks for the microphone again. The later failure keeps one,
  // and its retry goes straight to the recognizer.
  expect(input.$.state$.value).toEqual({ kind: "failed", reason: "chat.sender.voice-error-microphone" });
  void input.retry();
  await microphone.answer(recording);
  // Runs as far as the request before it returns, so there is already something to answer.
  void input.stop();
  await speech.answer(new Error("busy"));
  expect([kind(), microphone.isOpen]).toEqual(["failed", false]);
  void input.retry();
  await speech.answer("hello");
  expect(transcribe.mock.calls.map(([sent]) => sent)).toEqual([clip, clip]);
  expect(take.mock.calls).toEqual([["hello"]]);
});
