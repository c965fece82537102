/*
 * Runs the cleaning of outside icons inside the page and compares its output as text: a plain
 * drawing has to come back unchanged, and one surrounded by scripts, styles, links and loading
 * attributes has to shrink to that same drawing.
 */
import { expect, test } from "vitest";
import type * as Cleaning from "#/pages/kit/icons/clean-drawing";
import { openApp, startTestCloud } from "./open-app";
import { loadPageModule } from "./page-module";

test("an icon from outside brings nothing along but its drawing", async () => {
  const { page } = await openApp({ cloud: await startTestCloud() });
  await loadPageModule(page, "pages/kit/icons/clean-drawing.ts", "cleaning");
  const clean = (body: string) =>
    page.evaluate(
      (text) => (globalThis as unknown as { cleaning: typeof Cleaning }).cleaning.cleanDrawing(text),
      body,
    );
  const group = '<g xmlns="http://www.w3.org/2000/svg" fill="none">';
  const drawing = '<path fill="currentColor" d="M0 0h9"/>';
  expect(await clean(`${group}${drawing}</g>`)).toBe(`${group}${drawing}</g>`);
  // Three ways to write an address that loads: plainly, with the r of url as the CSS escape \72,
  // and with a tab between the slashes, which browsers drop.
  const loading = [
    'mask="url(https://a.test/)"',
    String.raw`filter="u\72l(https:a.test)"`,
    'style="cursor: image-set(&quot;/&#9;/a.test&quot; 1x), auto"',
  ];
  const others = [
    `<path fill="currentColor" d="M0 0h9" onclick="x()" ${loading.join(" ")}/>`,
    "<script>x()</script>",
    "<style>*{}</style>",
    '<image href="https://a.test/"/>',
    '<a href="javascript:x()"></a>',
    "<foreignObject><form></form></foreignObject>",
  ];
  expect(await clean(`${group}${others.join("")}</g>`)).toBe(`${group}${drawing}</g>`);
});
