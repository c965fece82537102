import type { CloudProject } from "#/pages/client/cloud-project";
import { projectsServiceOf } from "#/pages/flow/workspace/project/projects-service";
import type { WebStore } from "#/pages/session/web-store";

/** The project whose workflow is built beside a conversation, if there is one. */
export function workflowOfConversation(
  webStore: WebStore,
  conversationId: string,
): Promise<CloudProject | undefined> {
  return projectsServiceOf(webStore).getProjectByConversationId(conversationId);
}

/** Lists such a project among the user's workflows, where it is found without its conversation. */
export async function keepWorkflow(webStore: WebStore, conversationId: string): Promise<void> {
  const project = await workflowOfConversation(webStore, conversationId);
  if (project?.hidden) await projectsServiceOf(webStore).updateProject(project.id, { hidden: false });
}
