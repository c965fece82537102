import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { openApp, startTestCloud } from "./open-app";

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });

async function say(page: Page, text: string): Promise<void> {
  await page.getByPlaceholder("Describe your request here…").fill(text);
  await button(page, "Send").click();
}

test("a picture is changed in the editor, and what comes back is changed further", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 5 });
  const { page } = await openApp({ cloud, user: "alex" });
  await say(page, "How do I make a good cup of tea?");
  await page.getByRole("heading", { name: "Water and time" }).waitFor();
  await button(page, "New Chat").click();
  await say(page, "Draw a quiet lake at dusk");
  const made = page.getByTestId("connector-result-image");
  await made.click();
  await page.getByRole("dialog", { name: "Pictures" }).getByRole("button", { name: "Edit image" }).click();

  const editor = page.getByRole("region", { name: "Edit image" });
  const thumbnails = editor.getByRole("button").getByRole("img");
  await editor.getByPlaceholder("Edit this image...").waitFor();
  await page.keyboard.type("More stars");
  await page.keyboard.press("Enter");
  await expect.poll(() => thumbnails.count()).toBe(2);
  await expect.poll(() => made.count()).toBe(2);
  const addresses = () =>
    made.locator("img").evaluateAll((images) => images.map((image) => (image as HTMLImageElement).src));
  const former = await addresses();

  // The next edit goes on in its conversation, while another one is open and the editor is gone.
  await button(page, "Rotate left").click();
  await button(page, "Send edit request").click();
  await editor.getByText("Waiting for the generated image...").waitFor();
  await page.goBack();
  await editor.waitFor({ state: "detached" });
  await page.getByRole("heading", { name: "Water and time" }).waitFor();
  await page.goForward();
  await expect.poll(async () => (await addresses()).filter((url) => !former.includes(url)).length).toBe(1);
});
