/*
 * Goes from an empty start to a finished run with the keyboard alone, so each step depends on
 * where the last one left the focus. `focused` waits until the focus has arrived by itself, while
 * `reach` moves it there with a limited number of presses. `write` fills the field that is open
 * for typing and confirms with Enter.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { openApp, startTestCloud } from "./open-app";
import { typingField } from "./typing-field";

/** Presses a key as often as people would put up with, until the button of that name has the focus. */
async function reach(page: Page, name: string, key = "Tab"): Promise<void> {
  for (let presses = 0; presses < 15; presses++) {
    await page.keyboard.press(key);
    // count() looks once without waiting, so each press is judged at once. The button counts only
    // if it has the focus, not if it merely exists.
    if (await page.getByRole("button", { name, exact: true }).and(page.locator(":focus")).count()) return;
  }
  throw new Error(`"${name}" is out of reach`);
}

test("by keys alone, people make a workflow, fill it, take a step away and back, and run it", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("cloud-tasks", { seconds: 0 });
  const { page } = await openApp({ cloud, user: "alex" });
  const { keyboard } = page;
  const focused = (role: "button" | "group" | "application", name?: string) =>
    page.getByRole(role, { name, exact: true }).and(page.locator(":focus")).waitFor();
  const write = async (text: string) => {
    // Keys go to whatever has the focus, so typing before the field is there would lose letters or
    // trigger shortcuts.
    await typingField(page).waitFor();
    await keyboard.type(text);
    await keyboard.press("Enter");
  };
  const steps = page.getByRole("group", { name: /^Value #/ });
  /** As those do who can't let go at once. It is one press. */
  const hold = async (key: string) => {
    // Further `down` calls without an `up` between them reach the page as repeats of a held key.
    for (let repeats = 0; repeats < 3; repeats++) await keyboard.down(key);
    await keyboard.up(key);
  };

  await page.getByRole("button", { name: "Workflow", exact: true }).press("Enter");
  await page.getByRole("button", { name: "New Workflow" }).focus();
  await keyboard.press("Enter");
  await write("Tea");
  await focused("button", "Create Block");
  await keyboard.press("Enter");
  await write("brew");
  await focused("application");
  await reach(page, "Add node", "Shift+Tab");
  await hold("Enter");
  await write("Value");
  await focused("group", "Value #1");
  await reach(page, "Add Input");
  await hold("Enter");
  // Three keydowns on Add Input must give one input, not three.
  expect(await steps.getByRole("textbox", { name: "Handle" }).count()).toBe(1);
  await reach(page, "Type: Any");
  await keyboard.press("Enter");
  await write("String");
  await focused("button", "Type: String");
  await reach(page, "value: <unset>");
  await keyboard.press("Enter");
  await write("two cups");

  // Keys are for the canvas, though a field has been left and nothing has the focus.
  await keyboard.press("ControlOrMeta+a");
  // Works only if the canvas takes the shortcuts itself: Enter has just closed the field, and no
  // element of the canvas was focused afterwards.
  await keyboard.press("ControlOrMeta+c");
  await page.getByText(/copied/i).waitFor();
  await keyboard.press("ControlOrMeta+Shift+Delete");
  await expect.poll(() => steps.count()).toBe(0);
  await keyboard.press("ControlOrMeta+v");
  // The pasted step gets a new number although the first is deleted, and it takes the focus.
  // Escape then hands the focus back to the canvas.
  await focused("group", "Value #2");
  await keyboard.press("Escape");
  await focused("application");
  await reach(page, "Run", "Shift+Tab");
  await keyboard.press("Enter");
  await typingField(page).waitFor();
  // The quotes are part of the value, which is entered as JSON.
  await keyboard.type('"hot"');
  const panel = page.getByRole("complementary", { name: "Run" });
  await panel.getByRole("button", { name: "Run", disabled: false }).waitFor(); // once the value has been checked
  await reach(page, "Run");
  await keyboard.press("Enter");
  // The focus must move to the result by itself, so that it can be read without searching for it.
  await page.locator(":focus").filter({ hasText: "Response Data" }).waitFor();
});
