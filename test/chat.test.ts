import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { signInTo } from "#/cloud/test-sign-in";
import { button } from "./button";
import { openAnswers } from "./open-answers";
import { openApp, startTestCloud } from "./open-app";
import { typingField } from "./typing-field";

const sender = (page: Page) => page.getByPlaceholder("Describe your request here…");
const messages = (page: Page) => page.getByRole("region", { name: "Chat", exact: true });

const picture = (page: Page, name: string) => messages(page).locator(`img[src*="/${name}"]`);

async function say(page: Page, text: string): Promise<void> {
  await sender(page).fill(text);
  await button(page, "Send").click();
}

test("a conversation survives what happens in a day", async () => {
  const cloud = await startTestCloud();
  const first = await openApp({ cloud, user: "alex" });
  const { page } = first;

  // A long answer grows while one reads back, and through a lost connection.
  await cloud.fault("pace", { factor: 0.5 });
  await say(page, "/script long");
  const hours = messages(page).getByRole("heading", { name: "Another hour by the sea" });
  await messages(page).getByText("By three the bucket was afloat").nth(2).waitFor();
  expect(await distanceToEnd(page)).toBe(0);
  await sender(page).press("PageUp");
  const { y: place } = (await hours.nth(1).boundingBox())!;
  await page.evaluate(() => {
    // A busy machine shows much of it in one go.
    for (const end = performance.now() + 500; performance.now() < end;);
  });
  await cloud.fault("pace", { factor: 3 });
  await cloud.fault("chat-connections", { cutAfter: 0 });
  await hours.nth(12).waitFor();
  // The browser keeps places to whole pixels.
  expect(Math.abs((await hours.nth(1).boundingBox())!.y - place)).toBeLessThanOrEqual(1);
  await cloud.fault("pace", { factor: 1000 });
  await button(page, "Stop").waitFor({ state: "detached" });
  await expect.poll(() => hours.count()).toBe(135);
  await button(page, "To the newest message").click();
  await expect.poll(() => distanceToEnd(page)).toBe(0);

  // A picture goes along, and another one comes back.
  await page.locator("input[type=file]").setInputFiles({
    name: "dot.png",
    mimeType: "image/png",
    buffer: Buffer.from(dot, "base64"),
  });
  await say(page, "Make it brighter");
  await picture(page, "make-it-brighter").waitFor();
  // Nobody has told its size, and it keeps its shape.
  await expect.poll(() => picture(page, "dot").boundingBox()).toMatchObject({ width: 1, height: 1 });

  // An answer is stopped.
  await cloud.fault("pace", {});
  await say(page, "slow");
  await button(page, "Stop").click();
  await page.getByText("Response stopped").waitFor();

  // Another conversation, and back to where one was about to say something.
  await sender(page).fill("And then");
  await button(page, "New Chat").click();
  await say(page, "How do I make a good cup of tea?");
  await page.getByRole("heading", { name: "Water and time" }).waitFor();
  await button(page, "📜 A very long answer").click();
  await expect.poll(() => sender(page).inputValue()).toBe("And then");
  await button(page, "New Chat").click();
  await page.getByRole("heading", { name: "Tell me your idea" }).waitFor();
  await page.goBack();
  await page.getByText("Response stopped").waitFor();
  await page.goBack();
  await page.getByRole("heading", { name: "Water and time" }).waitFor();
  await first.quit();

  const { page: again } = await openApp({ cloud, userData: first.userData });
  await button(again, "📜 A very long answer").click();
  await again.getByText("Response stopped").waitFor();
  await picture(again, "dot").waitFor();
  await messages(again).press("Home");
  await again.getByText("/script long").waitFor();
  const hoursAgain = messages(again).getByRole("heading", { name: "Another hour by the sea" });
  await expect.poll(() => hoursAgain.count()).toBe(135);
  await messages(again).press("End");
  await expect.poll(() => distanceToEnd(again)).toBe(0);
});

test("questions are answered with keys alone", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 100 });
  const { page } = await openApp({ cloud, user: "alex" });
  await say(page, "/script questions");
  await page.getByRole("heading", { name: "Who is it for?" }).waitFor();

  await page.keyboard.press("Shift+Tab"); // from the sender to what leads to open questions
  await page.keyboard.press("Shift+Tab"); // to the last choice, which is one's own
  await page.keyboard.press("Space");
  await typingField(page).pressSequentially("Grandma");
  await page.keyboard.press("Shift+Tab");
  await page.keyboard.press("ArrowRight");
  await page.keyboard.press("Space"); // the first of several
  await page.keyboard.press("ArrowRight");
  await page.keyboard.press("ArrowDown");
  await page.keyboard.press("Space");
  await page.keyboard.press("Tab");
  await page.keyboard.press("Enter");
  await page.getByText("You said: Grandma; Cooking; Up to 50").waitFor();
  await typingField(page).pressSequentially("Thanks");
  expect(await sender(page).inputValue()).toBe("Thanks");
});

test("a conversation is deleted with keys, but not by one that is held or taken back", async () => {
  const cloud = await startTestCloud();
  const { page } = await openApp({ cloud, user: "alex" });
  await page.setViewportSize({ width: 900, height: 700 });
  await say(page, "slow");
  await button(page, "Stop").click();
  await button(page, "Expand").click();
  const conversation = page.locator("[data-conversation-key]");
  const question = page.getByRole("alertdialog", { name: "Delete Conversation" });
  const askToDelete = async () => {
    await conversation.getByRole("button").first().focus();
    await page.keyboard.press("ArrowRight");
    await page.keyboard.press("Enter");
    await page.locator("[role=menu]:focus-within").waitFor();
    await page.keyboard.type("Delete");
    await page.keyboard.down("Enter");
    await page.locator("[role=alertdialog]:focus-within").waitFor();
  };

  await askToDelete();
  await page.keyboard.press("Tab");
  await page.keyboard.down("Enter");
  await page.keyboard.up("Enter");
  await page.mouse.click(890, 690); // beside it
  await page.keyboard.press("Escape");
  await question.waitFor({ state: "detached" });
  expect(await conversation.count()).toBe(1); // and the list is still open

  await askToDelete();
  await page.keyboard.up("Enter");
  await page.keyboard.press("Tab");
  await page.keyboard.press("Enter");
  // The list closes with the conversation that the page showed.
  await button(page, "Expand").click();
  await page.getByRole("navigation").waitFor();
  expect(await conversation.count()).toBe(0);
});

test("the whole of a conversation is there to be copied and printed, however long it is", async () => {
  const cloud = await startTestCloud();
  const { chatDataServiceURL } = cloud.settings.endpoints.PROD;
  const cookie = await signInTo(cloud.settings.webAppURL, "alex");
  for (const length of [150, 300]) {
    const initialMessages = Array.from({ length }, (_, index) => ({
      messageId: `${length}-${index}`,
      role: index % 2 === 0 ? "user" : "assistant",
      metadata: { turnId: index, userMessageId: `${length}-${index - 1}` },
      parts: [
        { kind: "text", id: "text", text: `line ${index}` },
        ...(index % 2 === 0 ? [] : [{ kind: "complete", reason: "normal" }]),
      ],
    }));
    const body = JSON.stringify({
      conversationId: `c${length}`,
      title: `${length} messages`,
      initialMessages,
    });
    const headers = { cookie, "content-type": "application/json" };
    const answer = await fetch(`${chatDataServiceURL}/createConversation`, { method: "POST", headers, body });
    expect(answer.status).toBe(200);
  }
  const { page } = await openApp({ cloud, user: "alex" });
  for (const length of [150, 300]) {
    await button(page, `${length} messages`).click();
    await messages(page)
      .getByText(`line ${length - 1}`)
      .waitFor();
    // The browser searches what is in the page.
    if (length === 150) {
      await expect.poll(() => messages(page).getByRole("article").count()).toBe(length);
      const sheets = (await page.pdf()).toString("latin1").match(/\/Type \/Page\b/g);
      expect(sheets?.length).toBeGreaterThan(5);
    }
    // From a click, which leads back to the sender, to one with Shift.
    await messages(page)
      .getByText(`line ${length - 3}`)
      .click({ position: { x: 0, y: 5 } });
    await messages(page)
      .getByText(`line ${length - 1}`)
      .click({ position: { x: 0, y: 5 }, modifiers: ["Shift"] });
    expect(await page.evaluate(() => String(getSelection()))).toContain(`line ${length - 2}`);
    await page.keyboard.press("ControlOrMeta+c");
    await page.keyboard.press("ControlOrMeta+v");
    await expect.poll(() => sender(page).inputValue()).toContain(`line ${length - 2}`);
    await sender(page).fill("");
    // After a click among the messages, all means all of these, though one writes in the sender as before.
    await messages(page)
      .getByText(`line ${length - 3}`)
      .click();
    await page.keyboard.press("ControlOrMeta+a");
    await page.keyboard.press("ControlOrMeta+c");
    await page.keyboard.type("Why?");
    await page.keyboard.press("Shift+Enter");
    await page.keyboard.press("ControlOrMeta+v");
    const lines = (await sender(page).inputValue()).split(/\s*\n+/).filter(Boolean);
    expect(lines).toEqual(["Why?", ...Array.from({ length }, (_, index) => `line ${index}`)]);
    await sender(page).fill("");
  }
});

test("of a reply with hundreds of steps, those out of sight cost nothing, and its long text is copied as it was written", async () => {
  const steps = Array.from({ length: 500 }, (_, index) => {
    return {
      kind: "tool-call",
      id: `${index}`,
      toolName: "bash",
      status: "error",
      errorText: "No tea",
    } as const;
  });
  const text = "Green **tea**. ".repeat(6000).trim();
  const code = "tea.drink();\n".repeat(3000).trim();
  const page = await openAnswers([
    { kind: "preview", previews: { code: { type: "text/js", data: code } } },
    { kind: "text", id: "text", text },
    ...steps,
  ]);
  const drawn = messages(page).locator("[data-tool-name] button");
  await expect.poll(() => drawn.count()).toBe(steps.length);
  const countLaidOut = () =>
    drawn.evaluateAll(
      (buttons) => buttons.filter((each) => each.checkVisibility({ contentVisibilityAuto: true })).length,
    );
  await expect.poll(countLaidOut).toBeLessThan(350);

  await messages(page).focus();
  await page.keyboard.press("ControlOrMeta+a");
  // The browser would lay out all that is selected.
  expect(await page.evaluate(() => String(getSelection()).length)).toBeLessThan(text.length / 2);
  await page.keyboard.press("ControlOrMeta+c");
  await sender(page).press("ControlOrMeta+v");
  await expect.poll(() => sender(page).inputValue()).toBe(`Tea?\n\n${text}\n\n${code}`);
});

test("what one unfolds at the end of a conversation stays where one has pressed", async () => {
  const fold = `<details><summary>More tea</summary>${"Green<br>".repeat(60)}</details>`;
  const page = await openAnswers([{ kind: "text", id: "text", text: `${"Tea\n\n".repeat(40)}${fold}` }]);
  const head = messages(page).getByText("More tea");
  const { y } = (await head.boundingBox())!;
  await head.click();
  await messages(page).getByText("Green").waitFor();
  await expect.poll(async () => (await head.boundingBox())!.y).toBeCloseTo(y, 0);
});

/** How far the messages are from their end, in pixels. */
async function distanceToEnd(page: Page): Promise<number> {
  return messages(page).evaluate((list) => Math.abs(list.scrollTop));
}

const dot =
  "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==";

test("of an answer's many previews, those are drawn that one comes near", async () => {
  const previews = Array.from({ length: 60 }, (_, index) => {
    const table = { type: "table", data: { columns: ["Tea"], rows: [[`Cup ${index}`]] } };
    return { kind: "preview", previews: { table } } as const;
  });
  const page = await openAnswers(previews);
  await messages(page).getByText("Cup 59", { exact: true }).waitFor();
  expect(await messages(page).locator("table").count()).toBeLessThan(50);
  await messages(page).focus();
  await page.keyboard.press("Home");
  await messages(page).getByText("Cup 6", { exact: true }).waitFor();
});
