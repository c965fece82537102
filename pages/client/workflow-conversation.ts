import { conversationPath, webIdeProjectPath } from "./routes";

// A project of the web IDE and the conversation in which its workflow is written lead to each other.

interface WorkflowConversation {
  readonly projectId: string;
  /** Absent until the project's workflow is written in a conversation for the first time. */
  readonly conversationId?: string;
  readonly createConversation: () => Promise<string>;
  /** Stores the new conversation with the project. */
  readonly persistConversationId: (conversationId: string) => Promise<unknown>;
  readonly navigate: (path: string) => unknown;
}

/** What the conversation's page is told that was opened from the project's. */
export interface FromWorkflowState {
  readonly fromWorkflow: string;
}

/** Goes to the conversation beside the project's workflow, and answers its id. */
export async function openWorkflowConversation(from: WorkflowConversation): Promise<string> {
  let id = from.conversationId;
  if (!id) {
    id = await from.createConversation();
    await from.persistConversationId(id);
  }
  const query = new URLSearchParams({ workflow: from.projectId, workflowReturn: "ide" });
  from.navigate(`${conversationPath(id)}?${query}`);
  return id;
}

/** Where closing the workflow leads, when it was opened from the web IDE. */
export function workflowReturnPath(query: URLSearchParams, projectId = ""): string | undefined {
  const id = projectId.trim();
  return query.get("workflowReturn") === "ide" && id ? webIdeProjectPath(id) : undefined;
}
