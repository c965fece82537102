import type { ProjectRecord } from "./records/project";

/** A project of the web IDE, as the pages know it. */
export interface CloudProject {
  readonly id: string;
  readonly name: string;
  /** The conversation that the project belongs to. */
  readonly conversationId?: string;
  /** The conversation in which its flow is written. */
  readonly vibeConversationId?: string;
  readonly hidden?: boolean;
}

export function toProjectRecord({ projectId, name, ...record }: ProjectRecord): CloudProject {
  const { conversationId, vibeConversationId, hidden } = record;
  return { id: projectId, name, conversationId, vibeConversationId, hidden };
}

/** What an update of the project sends. */
export function toProjectPatch(project: Partial<CloudProject>): Partial<Omit<CloudProject, "id">> {
  const { name, conversationId, hidden, vibeConversationId } = project;
  return { name, conversationId, hidden, vibeConversationId };
}
