/*
 * Tries the life of an agent through the app's pages, each test with a cloud of its own. The first
 * test works through press(), which moves the focus by keys, and covers making, editing, sharing
 * and deleting. The second checks that unsent text is kept separately for the agent and for the
 * plain chat. The third makes an agent by a command in the message field, once with a useless
 * answer and once with success.
 */
import type { Locator, Page } from "playwright-core";
import { expect, test } from "vitest";
import { openApp, startTestCloud } from "./open-app";
import { typingField } from "./typing-field";

test("with the keyboard alone an agent is made from a sentence, taught, talked with, shared and deleted", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 100 });
  const { page } = await openApp({ cloud, user: "alex" });
  const { keyboard } = page;
  const agentName = (name: string) => page.getByRole("heading", { level: 2, name });

  await press(page, "Agents");
  await press(page, "AI Generate");
  await typingField(page).pressSequentially("A calm Spanish teacher");
  await press(page, "Generate");
  await agentName("✨ A calm Spanish teacher").waitFor();

  // A refused text waits in its field, also for somebody who has been elsewhere.
  await cloud.fault("answer", { path: "/rpc/updateAgent", status: 403 });
  await press(page, "Edit Name");
  // Selects the old name, so that the typed one replaces it rather than being added to it.
  await typingField(page).press("ControlOrMeta+A");
  await typingField(page).pressSequentially("Spanish");
  await keyboard.press("Enter");
  await page.getByText("Not saved").waitFor();
  await press(page, "Secrets");
  await press(page, "Agents");
  await page.getByText("Not saved").waitFor();
  // The same name is sent again without being typed anew; this time it has to be taken.
  await press(page, "Save");
  await agentName("Spanish").waitFor();

  // So does what was being written.
  await press(page, "Edit Prompt");
  // Nothing is selected here, so the words join the prompt that is there, and the check below asks
  // only whether they are contained.
  await typingField(page).pressSequentially("Hola. ");
  await page.goBack();
  await page.goForward();
  await expect.poll(() => page.getByRole("textbox").inputValue()).toContain("Hola. ");
  await press(page, "Save");

  await press(page, "Pin");
  await press(page, "No examples, click to add");
  await press(page, "Add Example");
  await press(page, "List", "menuitem");
  await press(page, "Title", "textbox");
  await typingField(page).pressSequentially("Explain ser and estar");
  await press(page, "Confirm");
  // The reload below must not come while the dialog is still open.
  await page.getByRole("dialog").waitFor({ state: "detached" });

  // After this the page has nothing left in memory, so the pin and the example have to come from
  // where they were saved.
  await page.reload();
  await page.getByRole("button", { name: "Pinned" }).waitFor();
  await press(page, "Explain ser and estar");
  await expect.poll(() => page.getByRole("textbox").inputValue()).toBe("Explain ser and estar");
  await keyboard.press("Enter");
  await page.getByRole("link", { name: "Spanish" }).first().waitFor();

  await press(page, "Agents");
  const rows = page.locator("[data-agent-id]");
  // A pattern, because the button's name goes on after the agent's name.
  await press(page, /^Spanish /);
  await press(page, "Agent actions");
  await press(page, "Copy to clipboard", "menuitem");
  await press(page, "Add");
  await press(page, "Paste from clipboard", "menuitem");
  // The original, its pasted copy, and a second row for the pinned one make three.
  await expect.poll(() => rows.count()).toBe(3); // one of them is pinned
  await press(page, "New Chat");
  await press(page, "Spanish");
  await agentName("Spanish").waitFor();

  await press(page, "Agents");
  for (const left of [1, 0]) {
    await press(page, /^Spanish /);
    await press(page, "Agent actions");
    await press(page, "Delete", "menuitem");
    await press(page, "Delete");
    // An upper limit, because the pinned agent takes two rows with it and the copy only one. After
    // the first deletion one or two rows are left, so at most 2 is asked; after the second at most
    // 1. The text below then shows that none is left.
    await expect.poll(() => rows.count()).toBeLessThanOrEqual(left + 1);
  }
  await page.getByText("An agent for every job").waitFor();
});

test("what one is about to say to an agent stands apart from the plain chat, also after a reload", async () => {
  const { page } = await openApp({ cloud: await startTestCloud(), user: "alex" });
  const field = page.getByPlaceholder("Describe your request here…");
  await field.fill("A word to everybody");
  await press(page, "Agents");
  await press(page, "Create directly");
  await page.getByRole("main").getByRole("button", { name: "New Chat" }).click();
  // An empty field shows that the plain chat's draft hasn't come along to the agent.
  await expect.poll(() => field.inputValue()).toBe("");
  await field.fill("A word to the agent");
  await page.reload();
  await expect.poll(() => field.inputValue()).toBe("A word to the agent");
  await press(page, "New Chat");
  await expect.poll(() => field.inputValue()).toBe("A word to everybody");
});

test("an agent is proposed where one writes, and a command that fails returns there", async () => {
  const cloud = await startTestCloud();
  const { page } = await openApp({ cloud, user: "alex" });
  const field = page.getByPlaceholder("Describe your request here…");
  const command = "/create-agent A calm Spanish teacher";
  // The model's answer is a plain sentence from which no agent can be made, so the command has to
  // fail.
  await cloud.fault("chat-answers", { method: "chat.generateText", result: "I'd rather not." });
  await field.fill(command);
  await field.press("Enter");
  await page.getByRole("alert").waitFor();
  await expect.poll(() => field.inputValue()).toBe(command);

  // Sends the command that came back into the field, without typing it again.
  await field.press("Enter");
  await page.getByRole("button", { name: "Create Agent" }).click();
  await page.getByRole("heading", { level: 2, name: "A calm Spanish teacher" }).waitFor();
});

/** Goes to a control as people without a pointer do, and presses it. */
async function press(page: Page, name: string | RegExp, role: "button" | "menuitem" | "textbox" = "button") {
  const control = page.getByRole(role, { name, exact: true }).first();
  // Waits only until the control exists. Whether it can be reached is for the loop to find out.
  await control.waitFor({ state: "attached" });
  // A control that has the focus already needs no key. Otherwise up to 60 keys are pressed, and
  // then the test fails with the control's name instead of going round for ever.
  for (let steps = 0; !(await hasFocus(control)); steps++) {
    expect(steps, `${name} can't be reached`).toBeLessThan(60);
    // Items of a menu are reached by the arrow keys, other controls by Tab.
    await page.keyboard.press(role === "menuitem" ? "ArrowDown" : "Tab");
  }
  // A text field only gets the focus, since Enter could send or save what is in it.
  if (role !== "textbox") await page.keyboard.press("Enter");
}

const hasFocus = (control: Locator) => control.evaluate((element) => element === document.activeElement);
