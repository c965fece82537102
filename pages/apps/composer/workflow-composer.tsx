/*
 * Finds the project that belongs to a conversation and hands it to the project's composer. Until
 * then, a bar, a skeleton or the error, and an assistant's column without a session take its
 * place. Two things are held here because they outlast a single project: the project that has
 * replaced the found one, and which of the two columns a narrow window shows. The caller is told
 * the project's id once it is known.
 */
import { useEffect, useMemo, useState } from "react";
import { createPortal } from "react-dom";
import { CachedLoader } from "#/base/cached-loader";
import { chatStoreOf } from "#/pages/chat/data/chat-store-of";
import { workflowProject } from "#/pages/chat/data/workflows/workflow-project";
import type { WorkflowComposerProps } from "#/pages/chat/ui/workflow-seat";
import type { CloudProject } from "#/pages/client/cloud-project";
import { projectsServiceOf } from "#/pages/flow/workspace/project/projects-service";
import { LoadFailure } from "#/pages/kit/load-failure";
import { Skeleton } from "#/pages/kit/skeleton";
import { useLoaded } from "#/pages/kit/use-loaded";
import { useTranslate } from "#/pages/kit/use-translate";
import { useWebStore } from "#/pages/session/web-store-provider";
import { AssistantColumn } from "./assistant-column";
import { ComposerToolbar } from "./composer-toolbar";
import { ProjectComposer } from "./project-composer";
import styles from "./workflow-composer.module.css";

/** A conversation's workflow, built by talking and by hand: the assistant in the chat's place, and the canvas beside it. */
export default function WorkflowComposer(props: WorkflowComposerProps) {
  const { conversationId, chatColumn, onProject, onClose } = props;
  const t = useTranslate();
  const webStore = useWebStore();
  // The address learns from here which project it is, and that is no news.
  const [namedId] = useState(props.projectId);
  // Since namedId has no setter, only another store makes a new loader; an id that the caller
  // passes later changes nothing here.
  const loader = useMemo(() => {
    const { conversationStore: conversations } = chatStoreOf(webStore);
    const stores = { projects: projectsServiceOf(webStore), conversations };
    return new CachedLoader((id: string) => workflowProject(id, stores, namedId));
  }, [webStore, namedId]);
  const { value: found, error, retry } = useLoaded(loader, conversationId);
  const [kept, setKept] = useState<CloudProject>();
  // A kept project counts only for its own conversation: one kept in conversation "a" is passed
  // over once "b" is shown, and the found one is used there.
  const project = kept?.conversationId === conversationId ? kept : found;
  const projectId = project?.id;
  // Watches the id and not the object, so that a fresh object for the same project isn't reported
  // again.
  useEffect(() => {
    if (projectId) onProject(projectId);
  }, [projectId, onProject]);
  const [isTalking, setTalking] = useState(false);
  const showWorkflow = () => setTalking(false);
  const showAssistant = () => setTalking(true);
  // Keyed by the project's id, the inner composer mounts anew when another project takes over, and
  // no state of the former one stays behind. When isTalking is false, undefined leaves the
  // data-talking attribute out altogether.
  return (
    <section className={styles.composer} aria-label={t("webIde.title")} data-talking={isTalking || undefined}>
      {project ? (
        <ProjectComposer
          key={project.id}
          conversationId={conversationId}
          project={project}
          chatColumn={chatColumn}
          onShowWorkflow={showWorkflow}
          onKept={setKept}
          onShowAssistant={showAssistant}
          onClose={onClose}
        />
      ) : (
        <>
          <ComposerToolbar project={project} onShowAssistant={showAssistant} onClose={onClose} />
          {/* A narrow window shows nothing else. */}
          <div className={styles.canvas}>
            {error ? <LoadFailure error={error} onRetry={retry} /> : <Skeleton />}
          </div>
          {createPortal(
            <AssistantColumn error={error} onRetry={retry} onShowWorkflow={showWorkflow} />,
            chatColumn,
          )}
        </>
      )}
    </section>
  );
}
