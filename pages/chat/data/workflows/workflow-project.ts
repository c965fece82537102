import { singleFlight } from "#/base/single-flight";
import type { CloudProject } from "#/pages/client/cloud-project";
import { RequestError } from "#/pages/client/request-error";
import type { ProjectsService } from "#/pages/flow/workspace/project/projects-service";
import type { ConversationStore } from "../conversations/conversation-store";

interface Stores {
  readonly projects: Pick<ProjectsService, "getProject" | "getProjectByConversationId" | "createProject">;
  readonly conversations: Pick<ConversationStore, "findConversation">;
}

/**
 * The project of a conversation's workflow. The one that is named goes first, and only a conversation that has none gets a
 * new one: whoever can't ask must not believe so, and a link may name a conversation that never was.
 */
export const workflowProject = singleFlight(
  async (conversationId: string, stores: Stores, namedId?: string): Promise<CloudProject> => {
    const { projects, conversations } = stores;
    const named = namedId && (await projects.getProject(namedId).catch(missing));
    const found = named || (await projects.getProjectByConversationId(conversationId));
    if (found) return found;
    if (!(await conversations.findConversation(conversationId)))
      throw new RequestError(`There is no conversation ${conversationId}`, 404);
    return projects.createProject({
      name: `FlowComposer ${timeOfDay(new Date())}`,
      conversationId,
      hidden: true,
    });
  },
);

function missing(error: unknown): undefined {
  if (!(error instanceof RequestError && error.status === 404)) throw error;
}

/** Month, day and minute. */
function timeOfDay(date: Date): string {
  const [month, day, hour, minute] = [
    date.getMonth() + 1,
    date.getDate(),
    date.getHours(),
    date.getMinutes(),
  ].map((part) => String(part).padStart(2, "0"));
  return `${month}-${day} ${hour}:${minute}`;
}
