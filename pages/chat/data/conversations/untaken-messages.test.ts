import { expect, test } from "vitest";
import { MemoryStorage } from "#/base/memory-storage";
import { UntakenMessages } from "./untaken-messages";

const message = { id: "m", conversationId: "c", text: "Draw a cat", attachments: [] };

test("a message that the service never took outlives the program, until it is sent anew or thrown away", () => {
  const localStorage = new MemoryStorage();
  let now = 0;
  const open = (userId = "ann") =>
    new UntakenMessages(userId, { localStorage, sessionStorage: new MemoryStorage(), now: () => now });
  const textsOf = ({ lost }: UntakenMessages) => lost.map(({ text }) => text);

  const first = open();
  first.add(message);
  // Another window may not take it for lost while it is on its way.
  expect([textsOf(first), textsOf(open())]).toEqual([["Draw a cat"], []]);
  now = 300_000;
  expect([textsOf(open()), textsOf(open("bob"))]).toEqual([["Draw a cat"], []]);

  first.giveBack(first.lost[0]!, "c");
  expect(textsOf(first)).toEqual([]);
  now = 0;
  const second = open();
  expect(textsOf(second)).toEqual(["Draw a cat"]);
  second.giveBack(second.lost[0]!, undefined);
  second.discard("c");
  expect(textsOf(open())).toEqual(["Draw a cat"]);
  second.discard(undefined);
  expect(textsOf(open())).toEqual([]);
});
