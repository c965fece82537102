import type { ComponentType } from "react";

/** The workflow of one conversation, beside it. Another conversation gets another view. */
export interface WorkflowComposerProps {
  readonly conversationId: string;
  /** The project that the address has named at first, if it has named one. */
  readonly projectId?: string | undefined;
  /** What is said about the workflow goes here, over the chat. */
  readonly chatColumn: HTMLElement;
  readonly onProject: (projectId: string) => void;
  readonly onClose: () => void;
}

/** The chat knows nothing of workflows: whoever does comes here. Absent, there is no way to them. */
export const workflowSeat: { Composer?: ComponentType<WorkflowComposerProps> } = {};
