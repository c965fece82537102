/*
 * Walks through generating an agent and giving it a tool package, against a test cloud whose pace
 * is raised. The steps build on each other: the picker is opened for the agent just generated, and
 * the last check needs the choice to have been stored.
 */
import { expect, test } from "vitest";
import { openApp, startTestCloud } from "./open-app";
import { typingField } from "./typing-field";

test("an agent gets the tools of a package that was looked for and read about", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 100 });
  const { page } = await openApp({ cloud, user: "alex" });
  const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
  await press("Agents");
  await press("AI Generate");
  await typingField(page).pressSequentially("A patient translator");
  await press("Generate");

  await press("Add Tool");
  const picker = page.getByRole("dialog", { name: "Add Tool" });
  // The second page comes by itself, since the first one leaves room.
  await expect.poll(() => picker.getByTitle(/\(.+\)/).count()).toBeGreaterThan(6);
  await picker.getByPlaceholder("Search").fill("pdf");
  // The search text has to outlast closing the dialog, and the steps after it go on from the same
  // results.
  await picker.getByRole("button", { name: "Close", exact: true }).click();
  await press("Add Tool");
  expect(await picker.getByPlaceholder("Search").inputValue()).toBe("pdf");
  await picker.getByTitle("PDF toolkit (pdf-toolkit)").click();
  await picker.getByRole("heading", { name: "Merge documents" }).waitFor();
  await picker.getByRole("button", { name: "Select this ToolPack" }).click();

  await picker.waitFor({ state: "detached" });
  // A choice that was held just in the page would be gone after this.
  await page.reload();
  await page.getByRole("main").getByText("PDF toolkit").waitFor();
});
