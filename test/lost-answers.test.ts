/*
 * Creates a secret, an applet and a workflow while the answer to the creating request is cut off,
 * then presses the button again. The service may have carried out the first request, so the second
 * must not make another. After each round the page is reloaded before counting, so that the count
 * comes from a fresh load and not from what the page had in memory.
 */
import { expect, test } from "vitest";
import { button } from "./button";
import { openApp, startTestCloud } from "./open-app";

test("a new workflow, applet or secret is made once, though its answer is lost and one asks again", async () => {
  const cloud = await startTestCloud();
  const { page } = await openApp({ cloud, user: "alex" });
  // Cuts the answer to a matching POST, then waits for the alert before the second press; without
  // that wait, the press could come while the first request is still open.
  const pressTwice = async (name: string, path: string) => {
    await cloud.fault("answer", { method: "POST", path, cutAfter: 1 });
    await button(page, name).click();
    await page.getByRole("alert").waitFor();
    await button(page, name).click();
  };

  await button(page, "Secrets").click();
  await button(page, "New Item").click();
  await button(page, "Next Step").click();
  await page.getByRole("textbox", { name: "Secret Name" }).fill("Weather");
  await page.getByRole("textbox", { name: "Key" }).fill("API_TOKEN");
  await page.getByRole("textbox", { name: "Value" }).fill("sunny");
  await pressTwice("Create", "*/secret/vaultlet");
  const secret = page.getByRole("heading", { name: "Weather" });
  await secret.waitFor();
  await page.reload();
  await secret.waitFor();
  expect(await page.getByRole("button", { name: /Weather/ }).count()).toBe(1);

  await button(page, "My Applets").click();
  await button(page, "New Applet").click();
  await page.getByRole("dialog").getByPlaceholder("Search").fill("translat");
  await page.getByText("Translate text").click();
  await pressTwice("Choose this Block", "*/createApplet");
  await page.getByRole("dialog", { name: "Translate text" }).waitFor();
  await page.reload();
  const applets = page.getByRole("article").filter({ hasText: "Translate text" });
  await applets.first().waitFor();
  expect(await applets.count()).toBe(1);

  await button(page, "Workflow").click();
  await button(page, "New Workflow").click();
  await page.getByRole("textbox", { name: "Project name" }).fill("Weather post");
  await pressTwice("Create", "*/createProject");
  await page.getByText("This project has no blocks yet").waitFor();
  await page.reload();
  const projects = page.getByRole("button", { name: "Weather post", exact: true });
  await projects.first().waitFor();
  expect(await projects.count()).toBe(1);
});
