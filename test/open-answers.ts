import type { Page } from "playwright-core";
import { onTestFinished } from "vitest";
import { TestClient } from "#/cloud/chat/test-client";
import type { ChatPart } from "#/contracts/chat-data/part";
import { openApp, startTestCloud } from "./open-app";

/** Opens a conversation in which a question has these answers. */
export async function openAnswers(...answers: readonly (readonly ChatPart[])[]): Promise<Page> {
  const cloud = await startTestCloud();
  const client = await TestClient.signIn(cloud);
  onTestFinished(() => client.close());
  await client.procedure("createConversation", {
    conversationId: "answers",
    title: "Green tea",
    initialMessages: [
      { messageId: "question", role: "user", parts: [{ kind: "text", text: "Tea?" }] },
      ...answers.map((parts, index) => ({
        messageId: `answer${index}`,
        role: "assistant" as const,
        parts: [...parts, { kind: "complete" as const, reason: "normal" as const }],
      })),
    ],
  });
  const { page } = await openApp({ cloud, user: "alex" });
  await page.getByRole("button", { name: "Green tea", exact: true }).click();
  return page;
}
