/*
 * Reopens or creates the sub-session in which a conversation's workflow is built. The parent and
 * its children are loaded first, because the title and the former session are read from them. The
 * backend's answer then decides the conversation id, which is noted on the project, entered in the
 * conversation store and returned once its messages are loaded.
 */
import { singleFlight } from "#/base/single-flight";
import type { Language } from "#/contracts/chat-data/fields";
import type { CloudProject } from "#/pages/client/cloud-project";
import { ConnectionError } from "#/pages/client/connection-error";
import { PLACEHOLDER_CONVERSATION_TITLE } from "#/pages/client/records/conversation";
import type { ProjectsService } from "#/pages/flow/workspace/project/projects-service";
import type { ChatStore } from "../chat-store";
import type { Conversation } from "../conversations/conversation";

interface SessionOptions {
  readonly chatStore: Pick<ChatStore, "conversationStore" | "chatContainerStore">;
  readonly projects: Pick<ProjectsService, "updateProject">;
  readonly project: CloudProject;
  readonly language: Language;
}

/**
 * The session in which the assistant builds a conversation's workflow, with all that was said in it: the one of the last
 * time, if there was one. Answers the id of its conversation.
 */
export const workflowSession = singleFlight(
  async (parentId: string, { chatStore, projects, project, language }: SessionOptions): Promise<string> => {
    const { conversationStore, chatContainerStore } = chatStore;
    const [childIds] = await Promise.all([
      conversationStore.loadChildConversations(parentId),
      conversationStore.loadConversation(parentId),
    ]);
    // An id for which the store holds no conversation drops out here.
    const children = childIds.flatMap((id) => conversationStore.getConversation(id) ?? []);
    const { title: parentTitle = "" } = conversationStore.getConversation(parentId) ?? {};
    // A parent titled " Tea " gives "Tea"; one with a blank title or the placeholder gives
    // "FlowComposer".
    const isNamed = parentTitle.trim() && parentTitle !== PLACEHOLDER_CONVERSATION_TITLE;
    const title = isNamed ? parentTitle.trim() : "FlowComposer";

    // Without a former session the id is undefined. What follows uses the id that is answered, not
    // the one that was sent.
    const { conversationId } = await chatContainerStore.backend.createSubSession({
      mode: "flow-composer",
      projectId: project.id,
      title,
      mainConversationId: parentId,
      language,
      conversationId: formerSession(children, project)?.id,
    });
    if (project.vibeConversationId !== conversationId) {
      // Not awaited: a failure is only logged and doesn't hold up the session. The project then
      // keeps its old id, and the next call may have to fall back on the first matching child.
      projects.updateProject(project.id, { vibeConversationId: conversationId }).catch((error: unknown) => {
        console.warn("[workflow session] the project doesn't know its session", error);
      });
    }
    // The type and the projectId given here are the two fields that formerSession filters by.
    conversationStore.addSubSessionConversation(conversationId, {
      title,
      parentConversationId: parentId,
      subConversationType: "flow",
      subSessionMode: "flow-composer",
      subSessionMetadata: { projectId: project.id, mode: "flow-composer" },
    });
    // Without its messages nobody can tell whether anything has been said.
    if (await conversationStore.loadConversation(conversationId)) return conversationId;
    throw new ConnectionError("The workflow's conversation could not be loaded");
  },
);

/** The session that the project names, or else any that worked on it. */
function formerSession(
  children: readonly Conversation[],
  { id, vibeConversationId }: CloudProject,
): Conversation | undefined {
  const sessions = children.filter(
    ({ subConversationType, subSessionMetadata }) =>
      subConversationType === "flow" && subSessionMetadata?.["projectId"] === id,
  );
  // With sessions a and b, a project that names b gets b; one that names neither gets a. Without
  // sessions the result is undefined.
  return sessions.find((session) => session.id === vibeConversationId) ?? sessions[0];
}
