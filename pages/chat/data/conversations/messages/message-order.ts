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
  /** The questions that are still to come, once a reply may wait for one. */
  let ahead: Set<string> | undefined;
  const early = new Map<string, Message[]>();
  const ordered: Message[] = [];
  let lastQuestion: string | undefined;
  for (const [index, message] of messages.entries()) {
    if (message.role === "user") {
      lastQuestion = message.id;
      ahead?.delete(lastQuestion);
      ordered.push(message);
      for (const reply of early.get(lastQuestion) ?? []) ordered.push(reply);
      continue;
    }
    const question = message.userMessageId?.trim() ?? "";
    if (question && question === lastQuestion) {
      ordered.push(message);
      continue;
    }
    ahead ??= new Set(messages.slice(index).flatMap(({ role, id }) => (role === "user" ? id : [])));
    if (ahead.has(question)) {
      const waiting = early.get(question);
      if (waiting) waiting.push(message);
      else early.set(question, [message]);
    } else if (lastQuestion === undefined || (question && question !== conversationId)) ordered.push(message);
    else ordered.push({ ...message, userMessageId: lastQuestion });
  }
  return ordered;
}
