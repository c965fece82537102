/*
 * Steps a connection through losses and returns on fake timers, reading the notice after each
 * wait.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { ConnectionNotice } from "./connection-notice";

beforeEach(() => void vi.useFakeTimers());

test("a lost connection is told after a moment, and so is its return", () => {
  const connected$ = cell(true);
  const notice = new ConnectionNotice(connected$);
  const told: unknown[] = [];
  for (const [isConnected, ms] of [
    [false, 2900],
    [true, 5000],
    [false, 3000],
    [true, 2900],
    [true, 100],
  ] as const) {
    connected$.value = isConnected;
    vi.advanceTimersByTime(ms);
    told.push(notice.notice$.value);
  }
  // 2900 ms offline tells nothing, 3000 does; "restored" goes after 2900 + 100, since the repeated
  // true starts no new wait.
  expect(told).toEqual([undefined, undefined, "lost", "restored", undefined]);
  notice.dispose();
});
