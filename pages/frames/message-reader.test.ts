/*
 * Drives a MessageReader with hand-made timestamps and data, first at a bearable pace and then
 * past each limit.
 */
import { expect, test } from "vitest";
import { MessageReader } from "./message-reader";

const endless: unknown[] = [];
endless.push(endless);

test("what a document says in measure is heard for as long as it lasts", () => {
  const reader = new MessageReader();
  for (let timeStamp = 0; timeStamp < 60_000; timeStamp += 4) {
    expect(reader.read({ timeStamp, data: { step: 1 } })).toEqual({ kind: "said", text: '{"step":1}' });
  }
  // None of these has JSON text, yet they only yield undefined: the reader must still hear the
  // next message.
  for (const data of [undefined, 1n, endless])
    expect(reader.read({ timeStamp: 60_000, data })).toBeUndefined();
  expect(reader.read({ timeStamp: 60_000, data: "still there" })?.kind).toBe("said");
});

// The count is the message that tips the limit: 9999 zeros and their array make 10,000 values, so
// ten messages reach 100,000 exactly and the eleventh exceeds it.
test.each([
  ["too many messages", 1001, 1],
  ["too many values", 11, Array.from({ length: 9999 }, () => 0)],
  ["too much text", 3, "x".repeat(9_000_000)],
  ["too much at once", 1, Array.from({ length: 10_000 }, () => 0)],
])("a document that says %s within a second is heard no more", (_name, count, data) => {
  const reader = new MessageReader();
  const said = Array.from({ length: count }, () => reader.read({ timeStamp: 5000, data })?.kind);
  expect(said.indexOf("flood")).toBe(count - 1);
  let isRead = false;
  // Four seconds later a new window would begin, but a flood is final, so the getter must stay
  // untouched.
  const late = {
    timeStamp: 9000,
    get data() {
      return (isRead = true);
    },
  };
  expect([reader.read(late), isRead]).toEqual([undefined, false]);
});
