/*
 * Drives the log with an in-memory storage and a clock set by hand, so that order, capacity, age
 * and a failing storage show without waiting. A second log opened on the same storage sees only
 * what was stored.
 */
import { expect, test, vi } from "vitest";
import { MemoryStorage } from "#/base/memory-storage";
import { ChatLocalWal } from "./chat-local-wal";

const event = (seq: number, conversationId = "c") => ({
  method: "part" as const,
  conversationId,
  eventId: `event-${seq}`,
  seq,
  payload: { conversationId, data: seq },
});
const minute = 60_000;

test("the log keeps the newest events for a quarter of an hour, or until they are acknowledged", () => {
  const storage = new MemoryStorage();
  let now = 0;
  const open = () => new ChatLocalWal("ann", { storage, now: () => now, maxRecords: 4 });
  const wal = open();
  const seqs = (log = wal) => log.read("c").map(({ seq }) => seq);
  // 3 comes late and is sorted in, 1 drops out as the fifth of four, and the second 5 replaces the
  // first by its eventId.
  for (const seq of [1, 2, 4, 3, 5, 5]) wal.append(event(seq));
  expect([seqs(), wal.usage("c")]).toEqual([[2, 3, 4, 5], 1]);
  expect(seqs(open())).toEqual([2, 3, 4, 5]);

  wal.pruneThroughSeq("c", 3);
  now = 10 * minute;
  wal.append(event(6));
  wal.append(event(1, "other"));
  now = 16 * minute;
  // 4 and 5 were saved at 0, over 15 minutes ago; 6 is six minutes old and fills one place of
  // four.
  expect([seqs(), wal.usage("c")]).toEqual([[6], 0.25]);

  // Nobody opens these any more.
  storage.setItem("zavik-chat-wal:v1:bob:c", JSON.stringify([{ ...event(1), emittedAt: 0, savedAt: 0 }]));
  storage.setItem("zavik-chat-wal:v1:bob:d", "broken");
  // Opening sweeps every user's logs, so bob's outdated and unreadable entries go too.
  open();
  expect([...storage.texts.keys()]).toEqual([
    "zavik-chat-wal:v1:ann:c:event-6",
    "zavik-chat-wal:v1:ann:other:event-1",
  ]);
  now = 60 * minute;
  wal.forgetOutdated();
  expect([...storage.texts.keys()]).toEqual([]);
});

test("a full storage stops no event", () => {
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  const storage = new MemoryStorage();
  vi.spyOn(storage, "setItem").mockImplementation(() => {
    throw new Error("full");
  });
  const wal = new ChatLocalWal("ann", { storage, now: () => 0 });
  wal.append(event(1));
  wal.append(event(2));
  // Both come from memory, and a run of failures warns once.
  expect(wal.read("c")).toHaveLength(2);
  expect(warn).toHaveBeenCalledOnce();
});
