import path from "node:path";
import type { Page } from "playwright-core";
import { rolldown } from "rolldown";

/** Loads a module of the pages into an open page, to test there what needs a real browser. A global holds its exports. */
export async function loadPageModule(page: Page, file: string, global: string): Promise<void> {
  const bundle = await rolldown({
    input: file,
    platform: "browser",
    resolve: { alias: { "#": path.resolve() } },
  });
  const { output } = await bundle.generate({ format: "iife", name: global });
  await bundle.close();
  await page.evaluate(`${output[0].code}; globalThis.${global} = ${global}; undefined`);
}
