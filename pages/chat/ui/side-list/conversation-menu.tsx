/*
 * Offers what can be done with a conversation: mark it as a favourite, copy its id or delete it.
 * The triggers in the rows and the one menu meet in a handle shared by the module: a trigger
 * passes its id as the payload, and the menu builds its items for that id. ConversationMenu
 * therefore has to be mounted for the triggers to open anything. Deletion first asks the user, and
 * the question looks up the conversation's workflow while it is shown.
 */
import { CachedLoader } from "#/base/cached-loader";
import type { CloudProject } from "#/pages/client/cloud-project";
import { confirmAction } from "#/pages/kit/confirmation";
import { createMenuHandle, Menu, MenuContent, MenuItem } from "#/pages/kit/menu";
import { RowMenuTrigger } from "#/pages/kit/row-menu-trigger";
import { useCopy } from "#/pages/kit/use-copy";
import { useLoaded } from "#/pages/kit/use-loaded";
import { useReport } from "#/pages/kit/use-report";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { chatStoreOf } from "../../data/chat-store-of";
import { keepWorkflow, workflowOfConversation } from "../../data/workflows/workflow-of-conversation";

/** One menu serves all conversations: with one for each, a long list would open slowly. */
const handle = createMenuHandle<string>();

interface ConversationMenuTriggerProps {
  readonly id: string;
  /** The conversation is being changed already. */
  readonly disabled: boolean;
}

export function ConversationMenuTrigger({ id, disabled }: ConversationMenuTriggerProps) {
  const t = useTranslate();
  const label = t("chat.sider.conversation-actions");
  // Left out of the Tab order, since the list has one stop of its own; its arrow keys move the
  // focus here instead.
  return <RowMenuTrigger handle={handle} payload={id} label={label} disabled={disabled} tabIndex={-1} />;
}

/** What one can do with a conversation of the list. */
export function ConversationMenu() {
  // Without a payload there is no conversation to act on, so the content stays empty and Items can
  // count on an id.
  return (
    <Menu handle={handle}>
      {({ payload: id }) => <MenuContent align="end">{id !== undefined && <Items id={id} />}</MenuContent>}
    </Menu>
  );
}

function Items({ id }: { readonly id: string }) {
  const t = useTranslate();
  const copy = useCopy();
  const report = useReport();
  const webStore = useWebStore();
  const chatStore = chatStoreOf(webStore);
  const { conversationStore } = chatStore;
  // The conversation can leave the store while its items are still mounted, so the defaults stand
  // in for it.
  const { title = "", isFavorite = false } = useValue(conversationStore.conversation$(id)) ?? {};

  function deleteWhenConfirmed(): void {
    // Made once for each question and handed down, so that renders of the same question share one
    // loader, and the next question looks again.
    const workflows = new CachedLoader((key: string) => workflowOfConversation(webStore, key));
    const question = {
      title: t("chat.delete-confirm-title"),
      object: title,
      consequence: <Consequence id={id} workflows={workflows} />,
      action: t("chat.delete"),
      danger: true,
    };
    void confirmAction(question, () =>
      report(async () => {
        // Comes before the deletion and is awaited: if it fails, the conversation stays and the
        // error goes to report.
        await keepWorkflow(webStore, id);
        await chatStore.deleteConversation(id);
      }),
    );
  }

  return (
    <>
      <MenuItem
        onClick={() => void report(() => conversationStore.toggleConversationFavorite(id, !isFavorite))}
      >
        <i className={isFavorite ? "i-hugeicons:star-off" : "i-hugeicons:star"} />
        {t(isFavorite ? "chat.sider.remove-from-favorites" : "chat.sider.add-to-favorites")}
      </MenuItem>
      <MenuItem onClick={() => void copy(id, t("chat.sider.copy-id-success"))}>
        <i className="i-hugeicons:copy-01" />
        {t("chat.sider.copy-id")}
      </MenuItem>
      <MenuItem danger onClick={deleteWhenConfirmed}>
        <i className="i-hugeicons:delete-02" />
        {t("chat.delete")}
      </MenuItem>
    </>
  );
}

interface ConsequenceProps {
  readonly id: string;
  readonly workflows: CachedLoader<string, CloudProject | undefined>;
}

/** What was built beside the conversation outlives it. */
function Consequence({ id, workflows }: ConsequenceProps) {
  // The general text shows at once; the sentence that names the workflow joins it when one has
  // been found.
  const t = useTranslate();
  const { value: workflow } = useLoaded(workflows, id);
  return (
    <>
      {t("chat.delete-confirm-content")}
      {workflow && <> {t("chat.delete-keeps-workflow", { name: workflow.name })}</>}
    </>
  );
}
