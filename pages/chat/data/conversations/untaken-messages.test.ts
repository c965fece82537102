import { expect, test } from "vitest";
import { MemoryStorage } from "#/base/memory-storage";
import { UntakenMessages } from "./untaken-messages";

const message = { id: "m", conversationId: "c", text: "Draw a cat", attachments: [] };

test("a message that the service never took outlives the program, until it is sent anew or thrown away", () => {
  const localStorage = new MemoryStorage();
  const openWindows = new Set(["first"]);
  const open = (userId = "ann", windowId = "later") =>
    new UntakenMessages(userId, { localStorage, sessionStorage: new MemoryStorage(), windowId });
  const textsOf = (messages: UntakenMessages) => messages.findLost(openWindows).map(({ text }) => text);

  const first = open("ann", "first");
  first.add(message, undefined);
  // Another window may not take it for lost while it is on its way.
  expect([textsOf(first), textsOf(open())]).toEqual([["Draw a cat"], []]);
  openWindows.clear();
  expect([textsOf(open()), textsOf(open("bob"))]).toEqual([["Draw a cat"], []]);

  first.giveBack(first.findLost(openWindows)[0]!, "c");
  expect(textsOf(first)).toEqual([]);
  openWindows.add("first");
  const second = open();
  expect(textsOf(second)).toEqual(["Draw a cat"]);
  second.giveBack(second.findLost(openWindows)[0]!, undefined);
  second.discard("c");
  expect(textsOf(open())).toEqual(["Draw a cat"]);
  second.discard(undefined);
  expect(textsOf(open())).toEqual([]);

  second.add(message, undefined);
  second.add({ ...message, id: "n", conversationId: "d" }, undefined);
  openWindows.clear();
  second.forgetConversation("c");
  expect(second.findLost(openWindows).map(({ id }) => id)).toEqual(["n"]);
});
