/*
 * Checks on plain arrays how samples become a clip, one channel and the bars of the meter.
 */
import { expect, test } from "vitest";
import { encodeWav } from "./encode-wav";
import { mixToMono } from "./mix-to-mono";
import { computeVoiceLevel, VoiceMeter } from "./voice-meter";

test("a clip holds every sample behind the header that players expect", async () => {
  const blocks = [Float32Array.of(0, 1, -1), Float32Array.of(2, -0.5)];
  const bytes = Buffer.from(await encodeWav(blocks, 48_000).arrayBuffer());
  // Numbers stand with their low byte first: 2e000000 is 46, and 80bb0000 is 0xbb80, or 48,000.
  expect(bytes.subarray(0, 44).toString("hex").match(/.{8}/g)).toEqual([
    Buffer.from("RIFF").toString("hex"),
    "2e000000",
    Buffer.from("WAVE").toString("hex"),
    Buffer.from("fmt ").toString("hex"),
    "10000000",
    "01000100",
    "80bb0000",
    "00770100",
    "02001000",
    Buffer.from("data").toString("hex"),
    "0a000000",
  ]);
  // The sample 2 is cut to 1 and so gives 32,767 as well.
  expect([0, 1, 2, 3, 4].map((index) => bytes.readInt16LE(44 + 2 * index))).toEqual([
    0, 32_767, -32_768, 32_767, -16_384,
  ]);
});

test("two channels become one", () => {
  // A sample that the shorter channel lacks counts as 0: (0.5 + 0) / 2 = 0.25.
  expect(mixToMono([Float32Array.of(1, 0.5), Float32Array.of(0)])).toEqual(Float32Array.of(0.5, 0.25));
  expect(mixToMono([])).toBeUndefined();
});

test("bars come at most every 50 ms, and fall slowly when it is quiet", () => {
  const loud = new Float32Array(8).fill(0.5);
  const quiet = new Float32Array(8).fill(0.01);
  // The loud one gives (0.5 - 0.012) * 8, about 3.9, which is capped at 1; 0.01 lies below 0.012
  // and gives 0.
  expect([loud, quiet].map(computeVoiceLevel)).toEqual([1, 0]);
  const meter = new VoiceMeter();
  const isNew = [0, 49, 50].map((now) => meter.hear(now === 0 ? loud : quiet, now));
  expect(isNew).toEqual([true, false, true]);
  expect(meter.bars[0]).toBeCloseTo(0.28);
  // The frame at 49 ms brings no bar but still lowers the level, hence two factors of 0.72.
  expect(meter.bars[1]).toBeCloseTo(0.28 * 0.72 ** 2);
});
