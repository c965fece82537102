import {
  kindReader,
  listReader,
  needed,
  numberOf,
  oneOf,
  type Read,
  type Reader,
  recordReader,
  textOf,
} from "#/base/read-fields";
import { readHistory } from "#/pages/client/records/conversation";
import { readPart } from "#/pages/client/records/part";

/** A message as the stream carries it. */
export type WireChatMessage = Read<typeof readWireMessage>;
const readWireMessage = kindReader("role", {
  user: {
    id: needed(textOf),
    metadata: recordReader({
      /** -1 until the service has counted the message. */
      turnId: numberOf,
      retryOfUserMessageId: textOf,
      retryKind: textOf,
    }),
    parts: listReader(readPart),
  },
  assistant: {
    id: needed(textOf),
    /** The message that this one answers. */
    userMessageId: textOf,
    parts: listReader(readPart),
  },
});

/** Text to append to a part that has arrived before. */
export type PartDelta = Read<typeof readDelta>;
const readDelta = recordReader({
  messageId: needed(textOf),
  partId: needed(textOf),
  kind: needed(oneOf("text", "thinking")),
  delta: needed(textOf),
});

const readNews = recordReader({ history: needed(readHistory) });

/** What the service sends while a conversation goes on. */
const eventReaders = {
  message: readWireMessage,
  part: recordReader({ messageId: needed(textOf), part: needed(readPart) }),
  delta: readDelta,
  summary: readNews,
  historyUpdated: readNews,
  /** This message and all after it are gone. */
  clearMessages: recordReader({ fromMessageId: needed(textOf) }),
};

type EventKind = keyof typeof eventReaders;

export type StreamedEvent = {
  [Kind in EventKind]: {
    readonly kind: Kind;
    readonly conversationId: string;
    readonly data: Read<(typeof eventReaders)[Kind]>;
  };
}[EventKind];

export function isEventKind(method: string): method is EventKind {
  return Object.hasOwn(eventReaders, method);
}

export function readEvent(kind: EventKind, conversationId: string, data: unknown): StreamedEvent | undefined {
  const read: Reader<unknown> = eventReaders[kind];
  const found = read(data);
  return found === undefined ? undefined : ({ kind, conversationId, data: found } as StreamedEvent);
}
