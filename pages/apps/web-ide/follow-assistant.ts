import { type Dispose, DisposableBag } from "#/base/lifetime";
import type { chatStoreOf } from "#/pages/chat/data/chat-store-of";
import type { ProjectStore } from "#/pages/flow/workspace/project/project-store";

/** Tells when the assistant has written in a project. */
export type AssistantNews = Pick<
  ReturnType<typeof chatStoreOf>["chatContainerStore"]["backend"],
  "onProjectFilesUpdated" | "onConnected"
>;

/** Keeps an open project in step with the assistant, who changes it in the cloud. */
export function followAssistant(
  files: Pick<ProjectStore, "projectId" | "follow">,
  news: AssistantNews,
): Dispose {
  const bag = new DisposableBag();
  bag.add(news.onProjectFilesUpdated(({ projectId }) => projectId === files.projectId && files.follow()));
  // Nobody repeats what was told while there was no connection.
  bag.add(news.onConnected(() => files.follow()));
  return () => bag.dispose();
}
