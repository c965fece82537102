import axe, { type AxeResults } from "axe-core";
import type { Page } from "playwright-core";

const run = `axe.run({ resultTypes: ["violations"], iframes: false })`;

/** What keeps people from reading a page, or from using it by ear, each with the elements that it is about. */
export async function barriersOn(page: Page): Promise<string[]> {
  const { violations } = await page.evaluate<AxeResults>(`window.axe || (() => { ${axe.source} })(); ${run}`);
  return violations
    .filter(({ impact }) => impact === "serious" || impact === "critical")
    .map(({ help, nodes }) => [help, ...nodes.map(({ html }) => html)].join("\n"));
}
