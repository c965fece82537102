/*
 * Compares the heap before and after a chat store has loaded 50 conversations and was disposed.
 * `run` goes through `useStore` twice: the first pass fills whatever is kept for good, the second
 * is measured. The backend's requests are answered within the process, by `callProcedure`,
 * `allocatePod` and a socket that replies to whatever it is sent, so that no network takes part.
 */
import { cell } from "#/base/cell";
import { sleep } from "#/base/sleep";
import type { JsonRpcRequest } from "#/contracts/chat-socket";
import { ChatStore } from "#/pages/chat/data/chat-store";
import { createChatBackend } from "#/pages/chat/data/transport/chat-backend-gateway";
import { FakeSocket } from "#/pages/chat/data/transport/fake-socket";
import type { CallProcedure } from "#/pages/client/call-procedure";
import { replaceDeployment } from "#/pages/client/deployment";
import type { ConversationDetail } from "#/pages/client/records/conversation";
import type { BenchRow } from "./bench-row";

const user = { uid: "ann", username: "ann", nickname: "Ann", email: "", url: "" };
const conversationIds = Array.from({ length: 50 }, (_, index) => `conversation-${index}`);
const messageCount = 200;

/** What a user's chat leaves behind when its store is disposed. */
export async function run(): Promise<BenchRow[]> {
  replaceDeployment({
    endpoints: { PROD: { podAllocatorURL: "http://pods.test/route", chatRouterWsURL: "ws://chat.test/ws" } },
  });
  // Whatever is made once, at the first use, is no leak.
  await useStore();
  const before = heapSize();
  const whileLoaded = await useStore();
  // By now the store and backend of the second pass are out of reach, unless something still holds
  // them. With the bar of 1.1, a heap of 40 MB before may be 44 MB here.
  const after = heapSize();
  // Without this, a store that loaded nothing would pass as one that leaves nothing behind.
  if (whileLoaded < before * 1.5) throw new Error("The conversations were not loaded");
  return [
    {
      measure: "heap after a store with 50 loaded conversations",
      ours: after,
      baseline: before,
      unit: "MB",
      bar: 1.1,
    },
  ];
}

/** Loads the conversations as a page does. Answers how large the heap was then. */
async function useStore(): Promise<number> {
  const backend = createChatBackend(user.uid, callProcedure, { openSocket, fetch: allocatePod });
  const store = new ChatStore({ user, backend, callProcedure, lang$: cell("en"), mountPoints$: cell([]) });
  await store.dataLoaded;
  let shown = 0;
  // Follows the messages as a page would, so that what hangs on a subscription is made and has to
  // be let go again.
  const stop = store.$.conversationMessages$.subscribe((messages) => (shown += messages?.length ?? 0));
  for (const id of conversationIds) await store.openConversation(id);
  await sleep(100); // the last one is still being made sure of
  // Taken before anything is disposed: this is the size that must exceed the first one by half.
  const size = heapSize();
  stop();
  store.dispose();
  backend.dispose();
  return size;
}

function heapSize(): number {
  // There is a `gc` only when the process runs with `--expose-gc`; otherwise this call throws.
  // Collecting first keeps garbage that merely waits out of the number.
  globalThis.gc!();
  return process.memoryUsage().heapUsed / 2 ** 20;
}

const common = { userId: user.uid, createdAt: 1, updatedAt: 1 };
const recordOf = (conversationId: string) => ({
  ...common,
  conversationId,
  title: conversationId,
  chatTools: [],
});

const callProcedure = (async (name, input) => {
  if (name === "listConversations") return conversationIds.map(recordOf);
  if (name === "getConversation") return detailOf((input as { conversationId: string }).conversationId);
  return [];
}) as CallProcedure;

function detailOf(conversationId: string): ConversationDetail {
  // Each text repeats 17 to 20 letters 50 times, which makes over 9 million letters in 10,000
  // messages, enough to stand out in the heap. Odd messages are answers: number 1 names number 0
  // as its question and ends with a `complete` part.
  const messages = Array.from({ length: messageCount }, (_, index) => ({
    ...common,
    conversationId,
    messageId: `${conversationId}-${index}`,
    role: index % 2 === 0 ? ("user" as const) : ("assistant" as const),
    metadata: { turnId: index, userMessageId: `${conversationId}-${index - 1}` },
    parts: [
      { kind: "text" as const, id: "text", text: `${conversationId} ${index} `.repeat(50) },
      ...(index % 2 === 0 ? [] : [{ kind: "complete" as const, reason: "normal" as const }]),
    ],
  }));
  // Texts of their own, as they come from the network.
  return JSON.parse(
    JSON.stringify({ conversation: recordOf(conversationId), messages }),
  ) as ConversationDetail;
}

const allocatePod = async () => Response.json({ data: "pod" });

/** Answers every request at once: nothing was missed. */
class AnsweringSocket extends FakeSocket {
  constructor() {
    super();
    // Opens in a later task, so that whoever makes the socket can first attach its listeners.
    setTimeout(() => this.open());
  }

  override send(text: string): void {
    const { id } = JSON.parse(text) as JsonRpcRequest;
    setTimeout(() => this.deliver(JSON.stringify({ jsonrpc: "2.0", id, result: { replayed: [] } })));
  }
}

const openSocket = () => new AnsweringSocket();
