import type { Page } from "playwright-core";
import { openTestPage } from "./open-test-page";
import type * as designerKit from "./pages/designer-kit";

declare const bench: typeof designerKit;

/** Opens the page with the designer's widgets and editors for one test. */
export async function openDesignerKit(): Promise<Page> {
  const page = await openTestPage("designer-kit");
  await page.emulateMedia({ reducedMotion: "reduce" }); // something always runs on this page, and costs half a core
  await page.evaluate(() => bench.open());
  return page;
}
