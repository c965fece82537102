import {
  anythingOf,
  booleanOf,
  listReader,
  needed,
  numberOf,
  otherwise,
  type Read,
  type Reader,
  recordReader,
  textOf,
  timeOf,
} from "#/base/read-fields";
import type { ProjectFile } from "#/contracts/chat-data/project";

/** A project of workflows, as the service stores it. */
export type ProjectRecord = Read<typeof readProject>;
export const readProject = recordReader({
  projectId: needed(textOf),
  name: otherwise(textOf, ""),
  conversationId: textOf,
  /** The conversation in which the project's flow is written. */
  vibeConversationId: textOf,
  hidden: booleanOf,
  /** Grows by one with every update of the files. */
  filesVersion: numberOf,
});

export const readProjectFiles = listReader(
  recordReader({
    path: needed(textOf),
    /** Text, or a JSON document as an object. An empty file may have none. */
    content: anythingOf as Reader<ProjectFile["content"]>,
    size: otherwise(numberOf, 0),
    createdAt: otherwise(timeOf, 0),
    updatedAt: otherwise(timeOf, 0),
  }),
);

const readWithVersion = recordReader({
  files: needed((value) => readProjectFiles(value ?? null)),
  filesVersion: needed(numberOf),
});

/** A project that was saved has files: without any it can't be read, or others would be written in their place. */
export function readProjectFilesWithVersion(value: unknown): Read<typeof readWithVersion> | undefined {
  const found = readWithVersion(value);
  return found && (found.files.length > 0 || found.filesVersion === 0) ? found : undefined;
}
