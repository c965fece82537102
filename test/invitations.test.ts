/*
 * Follows one invite link through two browser contexts: the inviting user copies it from the page,
 * a friend registers through it, and both sides are then checked.
 */
import { test } from "vitest";
import { openApp, startTestCloud } from "./open-app";

test("an invitation is sent, opened and accepted, once", async () => {
  const cloud = await startTestCloud();
  const { page } = await openApp({ cloud, user: "alex" });
  await page.getByRole("button", { name: "Bonus" }).click();
  await page.getByRole("button", { name: "Copy invite link" }).click();
  await page.getByText("Invite link copied").waitFor();
  const link = await page.evaluate(() => navigator.clipboard.readText());

  // A friend has another browser.
  const friend = await (await page.context().browser()!.newContext()).newPage();
  await friend.goto(link);
  const register = friend.getByRole("button", { name: "Register now" });
  await register.waitFor();
  await friend.waitForTimeout(600); // so long one reads it
  await register.click();
  await friend.getByRole("textbox", { name: "Name" }).fill("Robin");
  await friend.keyboard.press("Enter");
  await friend.getByPlaceholder("Describe your request here…").waitFor();
  // The same link, opened again by the account that has used it, must lead to a message and not to
  // a second reward.
  await friend.goto(link);
  await friend
    .getByText("Each account can claim an invitation reward once. You currently have $16.65")
    .waitFor();
  await friend.context().close();

  await page.getByRole("button", { name: "Invite records" }).click();
  // A text given as a string is matched without regard to case, so this finds Robin as well.
  await page.getByRole("dialog").getByText("robin").waitFor();
});
