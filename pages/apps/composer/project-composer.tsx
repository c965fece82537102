/*
 * Joins two things that load apart: the conversation's sub-session, in which people talk to the
 * assistant, and the project, opened for editing. Canvas and toolbar follow the state of the
 * opening, while the assistant's column is rendered into an element that the caller hands in. What
 * is said goes through one callback, which passes the pending saves along. The component itself
 * may send the first request through it.
 */
import { useCallback, useEffect, useMemo, useState } from "react";
import { createPortal } from "react-dom";
import { CachedLoader } from "#/base/cached-loader";
import { chatStoreOf } from "#/pages/chat/data/chat-store-of";
import { workflowSession } from "#/pages/chat/data/workflows/workflow-session";
import { SubSessionPanel } from "#/pages/chat/ui/sub-session-panel";
import type { CloudProject } from "#/pages/client/cloud-project";
import { projectsServiceOf } from "#/pages/flow/workspace/project/projects-service";
import { EmptyState } from "#/pages/kit/empty-state";
import { LoadFailure } from "#/pages/kit/load-failure";
import { Skeleton } from "#/pages/kit/skeleton";
import { useLoaded } from "#/pages/kit/use-loaded";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import type { OpenIde } from "../web-ide/open-ide";
import { ShownBlock } from "../web-ide/shown-block";
import { useOpenIde } from "../web-ide/use-open-ide";
import { AssistantColumn } from "./assistant-column";
import { flowPath, hasWorkflow, showAssistantWork } from "./assistant-work";
import { ComposerCanvas } from "./composer-canvas";
import { ComposerToolbar } from "./composer-toolbar";
import { WorkflowButton } from "./workflow-button";
import styles from "./workflow-composer.module.css";

interface ProjectComposerProps {
  readonly conversationId: string;
  readonly project: CloudProject;
  /**
   * Lies outside this component's own place in the page: the assistant's column gets there through
   * a portal, so the element must exist before this renders.
   */
  readonly chatColumn: HTMLElement;
  readonly onShowWorkflow: () => void;
  /** The workflow had been deleted elsewhere, and goes on in this project. */
  readonly onKept: (project: CloudProject) => void;
  readonly onShowAssistant: () => void;
  readonly onClose: () => void;
}

/** The canvas of a conversation's project, and the assistant who works on it too. */
export function ProjectComposer(props: ProjectComposerProps) {
  const { conversationId, project, chatColumn, onShowWorkflow, onKept, onShowAssistant, onClose } = props;
  const t = useTranslate();
  const webStore = useWebStore();
  const chatStore = chatStoreOf(webStore);
  const { conversationStore } = chatStore;
  const loader = useMemo(() => {
    const projects = projectsServiceOf(webStore);
    const language = webStore.lang$.peek();
    // The language was peeked, so switching it later makes no new loader; another store or project
    // object does.
    return new CachedLoader((id: string) => workflowSession(id, { chatStore, projects, project, language }));
  }, [webStore, chatStore, project]);
  const { value: sessionId, error, retry } = useLoaded(loader, conversationId);

  const opening = useOpenIde(project.id);
  // While the project loads or has failed, the empty object leaves all three undefined, and the
  // code below tests for that.
  const { project: files, ide, designers } = opening.kind === "open" ? opening : {};
  useEffect(() => {
    if (!files || !ide || !designers) return undefined;
    // The returned function ends the work: React calls it before the effect runs for another
    // project, and when the component goes.
    return showAssistantWork({ project: files, ide, designers });
  }, [files, ide, designers]);

  /** The assistant works on what is in the cloud, so that what was changed by hand goes there first. */
  const say = useCallback(
    (text: string) => {
      // Hands over the promise of the saves instead of awaiting it here. Before the project is
      // open, undefined is passed in its place; before the session is known, nothing is said at
      // all.
      if (sessionId) chatStore.sayInSubSession(sessionId, text, files?.project.saves.flush());
    },
    [chatStore, sessionId, files],
  );

  const request = t("webIde.generateSubflow");
  useEffect(() => {
    if (!sessionId || !files || hasWorkflow(files)) return;
    // A conversation that the store doesn't know counts as silent, like one without messages.
    const isSilent = (id: string) => !conversationStore.getConversation(id)?.messages.peek().length;
    // Asks unprompted only if the sub-session is empty and the conversation isn't: with 0 messages
    // here and 3 there the request goes out. Once the sub-session has a message, running the
    // effect again sends nothing.
    if (isSilent(sessionId) && !isSilent(conversationId)) say(request);
  }, [conversationStore, conversationId, sessionId, files, say, request]);

  return (
    <>
      <ComposerToolbar {...{ project, onShowAssistant, onClose }}>
        {opening.kind === "open" ? <ComposerPlace open={opening} /> : undefined}
      </ComposerToolbar>
      <div className={styles.canvas}>
        {opening.kind === "loading" && <Skeleton />}
        {opening.kind === "failed" && <LoadFailure error={opening.error} onRetry={opening.retry} />}
        {opening.kind === "open" && <ComposerCanvas open={opening} onKept={onKept} />}
      </div>
      {createPortal(
        <AssistantColumn error={error} onRetry={retry} onShowWorkflow={onShowWorkflow}>
          {sessionId && (
            <SubSessionPanel
              chatStore={chatStore}
              conversationId={sessionId}
              placeholder={t("flowComposerChat.placeholder")}
              empty={
                <EmptyState icon="i-carbon:3d-curve-auto-colon" title={t("flowComposerChat.emptyHint")} />
              }
              onSend={say}
            />
          )}
        </AssistantColumn>,
        chatColumn,
      )}
    </>
  );
}

/** What shows of the project: no list of its blocks does. */
function ComposerPlace({ open }: { readonly open: OpenIde }) {
  // Taken once, when the project has just opened, so that a workflow written later still counts as
  // new although its file exists by then.
  const [hadWorkflow] = useState(() => hasWorkflow(open.project));
  const path = useValue(open.ide.focusedResource$);
  return (
    <>
      <ShownBlock open={open} isNew={!hadWorkflow && path === flowPath} />
      <WorkflowButton open={open} />
    </>
  );
}
