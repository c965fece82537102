import type { Page } from "playwright-core";
import { onTestFinished } from "vitest";
import { openBenchPage } from "#/bench/bench-page";
import type * as designerKitPage from "./designer-kit-page";

declare const bench: typeof designerKitPage;

/** Opens the page with the designer's widgets and editors for one test. */
export async function openDesignerKit(): Promise<Page> {
  const { page, close } = await openBenchPage("test/designer-kit-page.tsx");
  onTestFinished(close);
  await page.waitForFunction(() => "bench" in globalThis);
  await page.evaluate(() => bench.open());
  return page;
}
