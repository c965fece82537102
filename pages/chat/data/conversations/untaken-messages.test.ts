/*
 * Follows one message through several windows that share a memory store but have separate session
 * storage. It is sent, found lost, given back to senders and discarded, and at the end a whole
 * conversation is forgotten.
 */
import { expect, test } from "vitest";
import { MemoryStorage } from "#/base/memory-storage";
import { KeptRecords } from "#/pages/client/kept-records";
import { createMemoryStore } from "#/pages/client/key-value-store";
import { UntakenMessages } from "./untaken-messages";

const message = { id: "m", conversationId: "c", text: "Draw a cat", attachments: [] };

test("a message that the service never took outlives the program, until it is sent anew or thrown away", async () => {
  const kept = new KeptRecords({ database: createMemoryStore() });
  const openWindows = new Set(["first"]);
  // Each call acts as a new window: its empty session storage knows no message, so only the shared
  // records and the set of open windows decide.
  const open = (userId = "ann", windowId = "later") =>
    new UntakenMessages(userId, { kept, sessionStorage: new MemoryStorage(), windowId });
  const textsOf = async (messages: UntakenMessages) =>
    (await messages.findLost(openWindows)).map(({ text }) => text);

  const first = open("ann", "first");
  first.add(message, undefined);
  // Another window may not take it for lost while it is on its way.
  expect([await textsOf(first), await textsOf(open())]).toEqual([["Draw a cat"], []]);
  openWindows.clear();
  expect([await textsOf(open()), await textsOf(open("bob"))]).toEqual([["Draw a cat"], []]);

  // Its own session now says where the message stands, so this window no longer finds it.
  first.giveBack((await first.findLost(openWindows))[0]!, "c");
  expect(await textsOf(first)).toEqual([]);
  // Though the first window counts as open again, the message is found, because it is marked as
  // returned.
  openWindows.add("first");
  const second = open();
  expect(await textsOf(second)).toEqual(["Draw a cat"]);
  second.giveBack((await second.findLost(openWindows))[0]!, undefined);
  // Removes nothing: in this window the message has returned to the next conversation, not to "c".
  second.discard("c");
  expect(await textsOf(open())).toEqual(["Draw a cat"]);
  second.discard(undefined);
  expect(await textsOf(open())).toEqual([]);

  second.add(message, undefined);
  second.add({ ...message, id: "n", conversationId: "d" }, undefined);
  openWindows.clear();
  await second.forgetConversation("c");
  expect(await second.findLost(openWindows)).toMatchObject([{ id: "n" }]);
});
