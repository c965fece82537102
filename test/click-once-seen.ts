import type { Locator } from "playwright-core";
import { seeMs } from "#/pages/client/unhurried";

/** Clicks on a button that counts no press before one has had the time to see it. */
export async function clickOnceSeen(button: Locator): Promise<void> {
  await button.waitFor();
  await button.page().waitForTimeout(seeMs);
  await button.click();
}
