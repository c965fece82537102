/*
 * Runs whole chats against a test cloud and checks that the messages a client has put together
 * from the stream equal the stored ones. Each test starts its own cloud and signs in clients that
 * already have a conversation, then uses faults to change the pace of replies, the size of the
 * replay buffer or the life of connections. What the client holds is compared with what the
 * getConversation procedure returns.
 */
import { readdirSync } from "node:fs";
import { basename, join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { ChatPart } from "#/contracts/chat-data/part";
import type { Cloud } from "../start-cloud";
import { startTestCloud, temporaryFolder, type TestCloud } from "../test-cloud";
import { TestClient } from "./test-client";

/**
 * Every script in the folder becomes a case by its file name, so a new one is covered without a
 * change here.
 */
const replies = readdirSync(join(import.meta.dirname, "replies"))
  .map((file) => basename(file, ".yaml"))
  .filter((name) => name !== "long"); // only takes longer than the others
/** What the client is told by those that refuse its message. */
const refusals: Record<string, string> = {
  payment: "Payment required: insufficient balance",
  refused: "The model can't take messages right now",
};

test("what is stored of every reply equals what was streamed", async () => {
  // The spy is set before the cloud starts, so that errors logged during any of the parallel chats
  // count in the check at the end.
  const log = vi.spyOn(console, "error");
  const cloud = await startQuickCloud();
  await Promise.all(
    replies.map(async (name) => {
      const client = await startedClient(cloud);
      // A refusal becomes its message. For names not in the table the expected value is undefined,
      // so a failure there shows up as an unexpected text.
      const refusal = await client.say(name).catch((error: Error) => error.message);
      expect(refusal, name).toBe(refusals[name]);

      const stored = await storedMessages(client);
      expect(client.messages, name).toEqual(stored);
      // Parsing must give back an equal part, so a field that the contract drops or changes fails
      // the test too.
      for (const part of stored.flatMap(({ parts }) => parts))
        expect(ChatPart.parse(part), name).toEqual(part);
    }),
  );
  expect(log).not.toHaveBeenCalled();
});

test.each([
  { name: "all that was missed is replayed", events: 1000 },
  { name: "the messages come whole when too much was missed", events: 2 },
])("a client that loses its connection gets everything and its answer: $name", async ({ events }) => {
  const cloud = await startQuickCloud();
  const client = await startedClient(cloud);
  await cloud.fault("chat-replay", { events });
  await cloud.fault("chat-connections", { cutAfter: 5, refuse: 20 });
  await client.say("tools");
  // Two connections prove that the cut took place; without this the test could pass on an unbroken
  // stream.
  expect(client.connections).toBe(2);
  expect(client.messages).toEqual(await storedMessages(client));
});

test("a reply that a kill cuts off is ended, and clients hear of it", async () => {
  const folder = temporaryFolder();
  const killed = await startQuickCloud(folder);
  const client = await startedClient(killed);
  // Replaces the much higher factor that startQuickCloud has set, so that the kill finds the reply
  // unfinished.
  await killed.fault("pace", { factor: 50 });
  // Not awaited, because the test goes on while the reply is still being written.
  void client.say("stall");
  await vi.waitFor(() =>
    expect(client.messages.at(-1)?.parts).toMatchObject([{ done: true }, { toolName: "bash" }]),
  );

  // Starting on the same folder makes the second cloud end the reply as it reads the stored
  // streams. The client gets its new target before the old connection is cut, so that it
  // reconnects there.
  client.moveTo(await startQuickCloud(folder)); // the first has had no chance to close
  await killed.fault("chat-connections", { cutAfter: 0 });
  const end = {
    kind: "complete",
    reason: "aborted",
    abortMessage: "Interrupted because the server shut down.",
  };
  await vi.waitFor(() => expect(client.messages.at(-1)?.parts.at(-1)).toEqual(end));
  expect(client.messages).toEqual(await storedMessages(client));
});

/** Replies come at once. */
async function startQuickCloud(folder?: string): Promise<TestCloud> {
  const cloud = await startTestCloud(folder);
  await cloud.fault("pace", { factor: 1e6 });
  return cloud;
}

/** A client with a conversation that has begun. */
async function startedClient(cloud: Cloud): Promise<TestClient> {
  const client = await TestClient.signIn(cloud);
  onTestFinished(() => client.close());
  await client.procedure("createConversation", { conversationId: client.conversationId });
  return client;
}

/**
 * Keeps just the two fields that are compared with the client's messages.
 */
async function storedMessages(client: TestClient) {
  const { messages } = await client.procedure("getConversation", { conversationId: client.conversationId });
  return messages.map(({ messageId, parts }) => ({ messageId, parts }));
}
