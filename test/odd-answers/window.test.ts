import type { Page } from "playwright-core";
import { onTestFinished, test } from "vitest";
import { TestClient } from "#/cloud/chat/test-client";
import type { ProcedureOutput } from "#/contracts/chat-data/procedures";
import { openApp, startTestCloud } from "../open-app";

/** Changes what a service answers on its way to the page. */
async function spoil<Answer>(page: Page, path: string, change: (answer: Answer) => unknown): Promise<void> {
  await page.route(path, async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, json: change((await response.json()) as Answer) });
  });
}

test("odd answers spoil themselves: what is sound stands there, and what is no answer can be asked for again", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 1000 });
  const client = await TestClient.signIn(cloud);
  onTestFinished(() => client.close());
  const { conversationId } = client;
  await client.procedure("createConversation", { conversationId, title: "Tea" });
  await client.say("How do I make a good cup of tea?");
  await client.say("hello");

  const { page } = await openApp({ cloud, user: "alex" });
  await spoil<unknown[]>(page, "**/rpc/listConversations", (list) => [null, ...list]);
  await spoil<object>(page, "**/api/user/subscriptions", (answer) => ({ ...answer, data: { plans: null } }));
  await spoil<object[]>(page, "**/rpc/listPromptExamples?*", ([first, ...others]) => [
    { ...first, title: null },
    ...others,
  ]);
  await spoil<ProcedureOutput<"getConversation">>(page, "**/rpc/getConversation", (detail) => ({
    ...detail,
    messages: detail.messages.map((message, index) => (index === 3 ? { ...message, parts: null } : message)),
  }));
  await page.reload();
  // The others of each list are there, and none of it has taken the page away.
  await page
    .getByRole("button", { name: /^Use: / })
    .first()
    .waitFor();
  await page.getByRole("button", { name: "Tea", exact: true }).click();
  await page.getByText("hello", { exact: true }).waitFor();

  await page.unrouteAll();
  // The page asks again by itself too, so that only a click may bring an answer.
  const wasClicked = () => page.evaluate(() => "wasClicked" in globalThis);
  await page.route("**/rpc/getConversation", async (route) =>
    (await wasClicked()) ? route.continue() : route.fulfill({ body: "<h1>This hotel</h1>" }),
  );
  await page.reload();
  await page.getByText("This chat can't be loaded").waitFor();
  await page.evaluate(() =>
    document.addEventListener("click", () => Object.assign(globalThis, { wasClicked: true }), true),
  );
  await page.getByRole("button", { name: "Retry" }).click();
  await page.getByRole("heading", { name: "Water and time" }).waitFor();
});
