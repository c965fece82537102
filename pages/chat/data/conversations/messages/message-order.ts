interface OrderedMessage {
  readonly id: string;
  readonly role: "user" | "assistant";
  readonly userMessageId?: string;
}

/**
 * Moves each reply that stands before its question right behind it. A reply that names no question answers the last one
 * before it; one that names a question which isn't there waits for it.
 */
export function normalizeMessageOrder<Message extends OrderedMessage>(
  conversationId: string,
  messages: readonly Message[],
): Message[] {
  const ahead = new Set(messages.flatMap(({ role, id }) => (role === "user" ? id : [])));
  const early = new Map<string, Message[]>();
  const ordered: Message[] = [];
  let lastQuestion: string | undefined;
  for (const message of messages) {
    if (message.role === "user") {
      lastQuestion = message.id;
      ahead.delete(lastQuestion);
      ordered.push(message, ...(early.get(lastQuestion) ?? []));
      continue;
    }
    const question = message.userMessageId?.trim() ?? "";
    if (ahead.has(question)) early.set(question, [...(early.get(question) ?? []), message]);
    else if (lastQuestion === undefined || (question && question !== conversationId)) ordered.push(message);
    else ordered.push({ ...message, userMessageId: lastQuestion });
  }
  return ordered;
}
