import type { Page } from "playwright-core";
import { button } from "./button";

/** Says something in the chat once the last answer has ended. */
export async function say(page: Page, text: string): Promise<void> {
  await page.getByPlaceholder("Describe your request here…").fill(text);
  await button(page, "Send").click();
}
