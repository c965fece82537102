/*
 * Ends the app or its page by killing, quitting and reloading, and starts again on the same user
 * data to see what was kept. In the first two tests, faults in the test cloud stop changes and
 * messages from arriving, so that what returns has to come from the user data; they are lifted
 * before the second start. A kill leaves no time for saving, which is why these tests wait until
 * the last draft is among the kept records. The module that reads those records must be loaded
 * into a page before it is used there, and again after a reload.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import type * as keptModule from "#/pages/client/kept-records";
import { killApp, openApp, startTestCloud } from "./open-app";
import { loadPageModule } from "./page-module";

declare const kept: typeof keptModule;

const loadKept = (page: Page) => loadPageModule(page, "pages/client/kept-records.ts", "kept");

/**
 * Gives the records as one JSON text, so that a check can look for a sentence wherever it stands
 * in them.
 */
const keptTexts = (page: Page) =>
  page.evaluate(async () => JSON.stringify([...(await new kept.KeptRecords().read("")).values()]));

test("a program that is killed keeps what has just been changed, said and written without a connection", async () => {
  const cloud = await startTestCloud();
  const first = await openApp({ cloud, user: "alex" });
  const { page } = first;
  const field = page.getByPlaceholder("Describe your request here…");
  await field.waitFor();
  await page.getByRole("button", { name: "Workflow", exact: true }).click();
  await page.getByRole("button", { name: "New Workflow" }).click();
  await page.getByRole("textbox", { name: "Project name" }).fill("Weather post");
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "Expand", exact: true }).click();

  // The service refuses the changed project files, so the block made below exists only on this
  // side when the program dies.
  await cloud.fault("answer", { path: "/rpc/updateProjectFiles", times: 1000, status: 503 });
  await loadKept(page);
  const blocks = page.getByRole("region", { name: "Shared Blocks" });
  await blocks.getByRole("button", { name: "Create" }).click();
  await page.getByRole("textbox", { name: "Dir name" }).fill("post");
  await page.getByRole("textbox", { name: "Display title" }).fill("Write a post");
  await page.keyboard.press("Enter");
  await blocks.getByText("Write a post").waitFor();
  await page.getByRole("button", { name: "New Chat" }).click();
  await cloud.fault("chat-connections", { refuse: 1000, cutAfter: 0 });
  await field.fill("Are you there?");
  await field.press("Enter");
  await page.getByRole("region", { name: "Chat", exact: true }).getByText("Are you there?").waitFor();
  await page.getByRole("button", { name: "New Chat" }).click();
  await field.fill("Dear diary");
  await expect.poll(() => keptTexts(page)).toContain("Dear diary");
  await killApp(first);

  await cloud.fault("answer", { times: 0 });
  await cloud.fault("chat-connections", { refuse: 0 });
  const { page: again } = await openApp({ cloud, userData: first.userData, user: "alex" });
  const sender = again.getByPlaceholder("Describe your request here…");
  // The draft written last stands in the sender of a new chat, while the message that never got
  // through waits in the field of its own conversation.
  await expect.poll(() => sender.inputValue()).toBe("Dear diary");
  await again.locator("[data-conversation-key]").getByRole("button").first().click();
  await expect.poll(() => sender.inputValue()).toBe("Are you there?");
  await again.getByRole("button", { name: "Workflow", exact: true }).click();
  await again.getByRole("application").waitFor(); // shows the block that was open last
});

test("what was sent and written in a conversation that never came about stands in the next sender", async () => {
  const cloud = await startTestCloud();
  const first = await openApp({ cloud, user: "alex" });
  const field = (page: Page) => page.getByPlaceholder("Describe your request here…");
  await field(first.page).waitFor();
  await loadKept(first.page);
  await cloud.fault("chat-connections", { refuse: 1000, cutAfter: 0 });
  // Here the service can't even create the conversation, so after the restart there is none to
  // return to, and its texts need another place.
  await cloud.fault("answer", { service: "chat-data", times: 1000, status: 503 });
  await field(first.page).fill("Are you there?");
  await field(first.page).press("Enter");
  await first.page.getByRole("region", { name: "Chat", exact: true }).getByText("Are you there?").waitFor();
  await field(first.page).fill("Hello?");
  await expect.poll(() => keptTexts(first.page)).toContain("Hello?");
  await killApp(first);

  await cloud.fault("answer", { times: 0 });
  await cloud.fault("chat-connections", { refuse: 0 });
  const { page } = await openApp({ cloud, userData: first.userData, user: "alex" });
  // The sent message comes first, and the draft follows after a blank line.
  await expect.poll(() => field(page).inputValue()).toBe("Are you there?\n\nHello?");
});

test("who quits in the middle of a sentence finds all of it", async () => {
  const cloud = await startTestCloud();
  const first = await openApp({ cloud, user: "alex" });
  const field = (page: Page) => page.getByPlaceholder("Describe your request here…");
  await field(first.page).pressSequentially("Dear di");
  // There is no wait for the kept records here: quitting itself has to save what was typed a
  // moment ago.
  await first.quit();
  const { page } = await openApp({ cloud, userData: first.userData, user: "alex" });
  await expect.poll(() => field(page).inputValue()).toBe("Dear di");
});

test("what a page begins to write while it goes outlives the program, too", async () => {
  const cloud = await startTestCloud();
  const first = await openApp({ cloud });
  const readNotes = async (page: Page) => {
    await loadKept(page);
    return page.evaluate(async () => [...(await new kept.KeptRecords().read("note")).values()]);
  };
  await readNotes(first.page);
  await first.page.evaluate(async () => {
    const records = new kept.KeptRecords();
    const write = (text: string) => records.change({ entering: [["note", text]] });
    await write("Hello");
    // The write is begun but not awaited, since the page is on its way out. It has the same key as
    // the first one, so Bye must replace Hello and not stand beside it.
    addEventListener("pagehide", () => void write("Bye"));
  });
  await first.page.reload();
  expect(await readNotes(first.page)).toEqual(["Bye"]);
  await killApp(first);
  const { page } = await openApp({ cloud, userData: first.userData });
  expect(await readNotes(page)).toEqual(["Bye"]);
});
