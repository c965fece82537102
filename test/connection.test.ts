import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import type { ChatMethodName } from "#/contracts/chat-socket";
import { openApp, startTestCloud } from "./open-app";
import { say } from "./say";

const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name });
const messages = (page: Page) => page.getByRole("region", { name: "Chat", exact: true });

test.each(["before", "after"] as const)(
  "a connection that breaks once in each step of the day, %s the service has served it, loses nothing",
  async (cut) => {
    const cloud = await startTestCloud();
    await cloud.fault("pace", { factor: 20 });
    const breakIn = (method: ChatMethodName) => cloud.fault("chat-answers", { method, cut });
    const first = await openApp({ cloud, user: "alex" });
    const { page } = first;

    // A new conversation with a tool: its creation, its first message and its title.
    await page.goto(`${new URL(page.url()).origin}/chat?tool=tea-timer`);
    await cloud.fault("answer", { path: "*/createConversation", cutAfter: 0 });
    await breakIn("chat.completion");
    await breakIn("chat.generateText");
    await say(page, "How do I make a good cup of tea?");
    await page.getByRole("heading", { name: "Water and time" }).waitFor();
    await button(page, /cup of tea/).waitFor();

    // A question of the assistant.
    await say(page, "/script questions");
    await breakIn("chat.continue");
    await page.getByLabel("A friend").click();
    await page.getByLabel("Cooking").click();
    await page.reload();
    await button(page, "1 unanswered").click();
    await page.getByLabel("Up to 20").click();
    await button(page, "Submit Answers").click();
    await messages(page).getByText("You said: A friend; Cooking; Up to 20").waitFor();

    // The tool goes, and an answer is stopped.
    await cloud.fault("pace", {});
    await cloud.fault("answer", { path: "*/updateConversation", cutAfter: 0 });
    await button(page, "Remove tea-timer").click();
    await say(page, "slow");
    await breakIn("chat.abort");
    await button(page, "Stop").click();
    await messages(page).getByText("Response stopped").waitFor();
    await first.quit();

    const { page: again } = await openApp({ cloud, userData: first.userData });
    await button(again, /cup of tea/).click();
    await messages(again).getByText("Response stopped").waitFor();
    expect(await messages(again).getByText("You said: A friend; Cooking; Up to 20").count()).toBe(1);
    await messages(again).press("Home");
    await messages(again).getByRole("heading", { name: "Water and time" }).waitFor();
    expect(await messages(again).getByText("How do I make a good cup of tea?").count()).toBe(1);
    expect(await button(again, "Remove tea-timer").count()).toBe(0);
  },
);

test("what the service refuses is there again after quitting, until it is thrown away", async () => {
  const cloud = await startTestCloud();
  const first = await openApp({ cloud, user: "alex" });
  await say(first.page, "/script refused");
  const field = (page: Page) => page.getByPlaceholder("Describe your request here…");
  // It may not have a title yet.
  const conversation = (page: Page) => page.locator("[data-conversation-key]").getByRole("button").first();
  await expect.poll(() => field(first.page).inputValue()).toBe("/script refused");
  await first.quit();

  const second = await openApp({ cloud, userData: first.userData });
  await conversation(second.page).click();
  await expect.poll(() => field(second.page).inputValue()).toBe("/script refused");
  await field(second.page).fill("");
  await second.page.reload();
  await field(second.page).waitFor();
  expect(await field(second.page).inputValue()).toBe("");

  // Said into a dead connection, just before quitting.
  await cloud.fault("chat-connections", { refuse: 1000, cutAfter: 0 });
  await say(second.page, "Are you there?");
  await second.quit();
  await cloud.fault("chat-connections", { refuse: 0 });
  const { page: third } = await openApp({ cloud, userData: first.userData });
  await conversation(third).click();
  await expect.poll(() => field(third).inputValue()).toBe("Are you there?");
});
