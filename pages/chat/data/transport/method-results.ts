import {
  booleanOf,
  entriesReader,
  listReader,
  needed,
  numberOf,
  oneOf,
  otherwise,
  type Read,
  type Reader,
  recordReader,
  textOf,
} from "#/base/read-fields";
import type { ChatMethodName } from "#/contracts/chat-socket";
import { readAnswer } from "#/pages/client/request";

/** What was replayed of one conversation. The events themselves come as ordinary notifications. */
export type ReplayedRange = Read<typeof readReplayedRange>;
const readReplayedRange = recordReader({
  conversationId: needed(textOf),
  fromSeq: needed(numberOf),
  toSeq: needed(numberOf),
  count: needed(numberOf),
  /** The service no longer holds all that came after the cursor. */
  truncated: booleanOf,
  streamState: oneOf("completed", "active"),
  lastCompletedUserMessageId: textOf,
  activeUserMessageId: textOf,
});

/** A folder of the user's machine and where tools find it. */
export type ContainerMountPoint = Read<typeof readMountPoint>;
const readMountPoint = recordReader({
  hostPath: needed(textOf),
  containerPath: needed(textOf),
  containerDirName: needed(textOf),
});

const texts = otherwise(listReader(textOf), []);

/** The results that somebody looks at. Of all others it only counts that they come. */
const resultReaders = {
  "chat.resumeStream": recordReader({ replayed: entriesReader(readReplayedRange) }),
  "chat.generateText": textOf,
  "chat.getMountPoints": listReader(readMountPoint),
  "chat.preloadSkills": recordReader({ status: otherwise(textOf, "") }),
  "chat.unloadExternalSkills": recordReader({ unloaded: texts, missing: texts }),
  "chat.createSubSession": recordReader({ conversationId: needed(textOf) }),
} satisfies Partial<Record<ChatMethodName, Reader<unknown>>>;

type ResultReaders = typeof resultReaders;
export type MethodResult<Name extends ChatMethodName> = Name extends keyof ResultReaders
  ? Read<ResultReaders[Name]>
  : unknown;

export function readResult<Name extends ChatMethodName>(method: Name, result: unknown): MethodResult<Name> {
  const readers: Partial<Record<ChatMethodName, Reader<unknown>>> = resultReaders;
  const read = readers[method];
  return (read ? readAnswer(result, read, method) : result) as MethodResult<Name>;
}
