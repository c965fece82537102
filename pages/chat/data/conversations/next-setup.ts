import { tryParseJson } from "#/base/json";
import { pageStorage } from "#/base/page-storage";
import { type PersistedCell, persistedCell } from "#/base/persisted-cell";
import { listReader, needed, recordReader, textOf } from "#/base/read-fields";
import { draftPrefix } from "#/pages/client/chat-drafts";
import type { ConversationSetup } from "./conversation";

/** What the next conversation begins with. */
export interface NextSetup extends ConversationSetup {
  /** The agent from whose page it was begun. What one is about to say to it has a draft of its own. */
  readonly begunWith?: string | undefined;
}

const readSetup = recordReader({
  chatTools: listReader(textOf),
  agentId: textOf,
  begunWith: needed(textOf),
});

/** A reload finds the agent again, and with it what one was about to say there. */
export function createNextSetup(): PersistedCell<NextSetup> {
  return persistedCell<NextSetup>({
    key: `${draftPrefix}next-setup`,
    storage: pageStorage("sessionStorage"),
    read: (text) => readSetup(tryParseJson(text ?? "")) ?? {},
    write: (setup) => (setup.begunWith === undefined ? undefined : JSON.stringify(setup)),
  });
}
