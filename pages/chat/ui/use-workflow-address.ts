import { useCallback } from "react";
import { useLocation, useNavigate, useParams, useSearchParams } from "react-router";
import { type FromWorkflowState, workflowReturnPath } from "#/pages/client/workflow-conversation";
import { useLayoutOutletContext } from "#/pages/kit/layout-outlet-context";
import type { ChatEditor } from "./chat-editor";
import { workflowSeat } from "./workflow-seat";

interface WorkflowAddress {
  /** What the address wants to see beside its conversation. */
  readonly workflow: Extract<ChatEditor, { kind: "workflow" }> | undefined;
  /** Names the project, or takes the workflow out of the address. */
  readonly setWorkflow: (projectId: string | undefined) => void;
  /** Goes back to where the workflow was opened from. Answers false when that was here. */
  readonly leave: () => boolean;
}

/** The workflow beside a conversation stands in the address, so that a reload and the way back find it again. */
export function useWorkflowAddress(): WorkflowAddress {
  const navigate = useNavigate();
  const { conversationId } = useParams();
  const [query, setQuery] = useSearchParams();
  const state = useLocation().state as FromWorkflowState | null;
  const projectId = query.get("workflow");
  const isLoggedIn = useLayoutOutletContext()?.isLoggedIn ?? true;
  const isShown = isLoggedIn && projectId !== null && conversationId !== undefined && !!workflowSeat.Composer;

  const setWorkflow = useCallback(
    (next: string | undefined) =>
      setQuery(
        (former) => {
          if (next === undefined) for (const name of ["workflow", "workflowReturn"]) former.delete(name);
          else former.set("workflow", next);
          return former;
        },
        { replace: true, state },
      ),
    [setQuery, state],
  );
  const leave = useCallback(() => {
    const path = workflowReturnPath(query, projectId ?? undefined);
    const cameFromThere = state?.fromWorkflow === projectId;
    // A page in an answer can put any number of steps on the way back. Only the newer way passes over them.
    const { navigation } = globalThis as Partial<Pick<Window, "navigation">>;
    // To go there anew would leave the page twice, and the next way back lead nowhere.
    if (path && cameFromThere && navigation?.canGoBack) navigation.back();
    else if (path && cameFromThere && !navigation) void navigate(-1);
    else if (path) void navigate(path, { replace: true });
    return path !== undefined;
  }, [navigate, query, projectId, state]);
  return {
    workflow: isShown ? { kind: "workflow", conversationId, projectId: projectId || undefined } : undefined,
    setWorkflow,
    leave,
  };
}
