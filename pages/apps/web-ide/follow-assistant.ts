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
  files: Pick<ProjectStore, "projectId" | "refresh">,
  news: AssistantNews,
): Dispose {
  const bag = new DisposableBag();
  const takeOver = () => {
    files.refresh().catch((error: unknown) => {
      console.warn("[web IDE] the assistant's changes were not taken over", error);
    });
  };
  bag.add(news.onProjectFilesUpdated(({ projectId }) => projectId === files.projectId && takeOver()));
  // Nobody repeats what was told while there was no connection.
  bag.add(news.onConnected(takeOver));
  return () => bag.dispose();
}
