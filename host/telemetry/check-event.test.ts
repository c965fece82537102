/*
 * Checks which telemetry events are refused and for what reason, and how durations are rounded
 * before they are sent.
 */
import { expect, test } from "vitest";
import { bucketDuration } from "./bucket-duration";
import { checkEvent } from "./check-event";

const launched = { is_first_run: true, startup_ms: 50, launched_via: "icon" };
const applied = { from_version: "1", target_version: "2", pending_restart_duration_ms: 0 };

// An undefined kind means that the event may leave. The names "constructor" and "toString" exist
// on every plain object, so they'd slip through a lookup that also finds inherited keys. The size
// limit counts bytes: 342 characters of three bytes make 1026, just over 1024.
test.each([
  ["app_launched", launched, undefined],
  ["app_crashed", {}, "unknown_event"],
  ["constructor", {}, "unknown_event"],
  ["app_launched", { ...launched, url: "x" }, "forbidden_key"],
  ["app_launched", { ...launched, foo: "x" }, "unknown_key"],
  ["app_launched", { ...launched, toString: "x" }, "unknown_key"],
  ["app_launched", { ...launched, startup_ms: Number.NaN }, "invalid_value_type"],
  ["app_launched", { ...launched, launched_via: ["icon"] }, "invalid_value_type"],
  ["app_launched", { is_first_run: true, launched_via: "icon" }, "missing_required_key"],
  ["app_quit", { reason: "crash", session_duration_ms: 0 }, "enum_violation"],
  ["app_update_apply_succeeded", { ...applied, target_version: "1".repeat(1024) }, undefined],
  ["app_update_apply_succeeded", { ...applied, target_version: "版".repeat(342) }, "value_too_large"],
  // Each of these characters takes six in JSON.
  ["app_update_apply_succeeded", { ...applied, target_version: "\0".repeat(1000) }, "event_too_large"],
])("%s with %j is refused as %s", (event, properties, kind) => {
  expect(checkEvent(event, properties)?.kind).toBe(kind);
});

test("durations are rounded, the longer the coarser", () => {
  // Halves round up: 25 / 50 is 0.5 and gives 50, 1100 / 200 is 5.5 and gives 1200. So 999 already
  // becomes 1000.
  const given = [Number.NaN, Infinity, -1, 24, 25, 975, 999, 1100, 1234, 9999, 10_499, 10_500];
  expect(given.map(bucketDuration)).toEqual([0, 0, 0, 0, 50, 1000, 1000, 1200, 1200, 10_000, 10_000, 11_000]);
});
