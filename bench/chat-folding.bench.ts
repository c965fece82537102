import { toLiveMessage } from "#/pages/chat/data/conversations/messages/chat-message";
import { TestChat } from "#/pages/chat/data/conversations/messages/test-chat";
import type { BenchRow } from "./bench-row";
import { compare } from "./compare";

const deltas = 10_000;
/** What arrives between two frames of a quick answer. */
const deltasAFrame = 20;

/** What it costs that an answer streams into a long conversation, beside a short one. */
export async function run(): Promise<BenchRow[]> {
  // So few rounds must not begin with code that isn't compiled yet.
  for (let round = 0; round < 4; round++) streamInto(50)();
  return [
    compare(
      "10,000 deltas into 5,000 messages, beside 50",
      () => streamInto(5_000),
      () => streamInto(50),
      { rounds: 25, bar: 1.5 },
    ),
  ];
}

function streamInto(messageCount: number): () => void {
  const chat = new TestChat();
  const { messages } = chat.conversation;
  messages.replace(Array.from({ length: messageCount }, (_, index) => messageAt(index)));
  const last = messages.peek().at(-1)!;
  const [text] = last.parts$.peek();
  let shown = 0;
  // The page follows the list, the parts and the growing text.
  const stops = [
    messages.subscribe(() => shown++),
    last.parts$.subscribe(() => shown++),
    text && "text$" in text ? text.text$.subscribe((value) => (shown += value.length)) : () => {},
  ];
  return () => {
    for (let count = 1; count <= deltas; count++) {
      chat.tell("delta", { messageId: last.id, partId: "text", kind: "text", delta: "word " });
      if (count % deltasAFrame === 0) chat.drawFrame();
    }
    for (const stop of stops) stop();
    chat.store.dispose();
  };
}

function messageAt(index: number) {
  const parts = [{ kind: "text" as const, id: "text", text: "" }];
  return index % 2 === 0
    ? toLiveMessage({ id: `${index}`, role: "user", metadata: { turnId: index }, parts })
    : toLiveMessage({ id: `${index}`, role: "assistant", userMessageId: `${index - 1}`, parts });
}
