/*
 * Guards the cost of a growing answer: adding an element must not make the browser style the whole
 * conversation again. The test fills the messages with many elements, adds two more to the last
 * one, and reads from the browser's trace how many elements were styled each time.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { openChat } from "./open-chat";
import { say } from "./say";

test("an element that comes into an answer has the browser style that one, and not the whole conversation", async () => {
  const { page } = await openChat();
  await say(page, "Hello");
  await page.getByRole("button", { name: "Stop" }).waitFor({ state: "detached" });
  await page.evaluate(() => {
    for (const message of document.querySelectorAll("article")) {
      // With 2000 elements in each message, styling even one message as a whole would go beyond
      // the limit of 1000 below.
      const words = Array.from({ length: 2000 }, () => document.createElement("b"));
      message.lastElementChild!.previousElementSibling!.append(...words);
    }
  });
  const counts = await styledIn(page, () =>
    page.evaluate(() => {
      const part = [...document.querySelectorAll("article")].at(-1)!.lastElementChild!
        .previousElementSibling!;
      part.append(document.createElement("b"));
      // Reading the height forces the browser to style and lay out at once, so that the two
      // insertions are counted apart.
      void part.clientHeight;
      part.after(document.createElement("div"));
      void part.clientHeight;
    }),
  );
  expect(Math.max(...counts)).toBeLessThan(1000);
});

/** How many elements the browser gives their looks, each time it does, while something is done. */
async function styledIn(page: Page, act: () => Promise<unknown>): Promise<readonly number[]> {
  const tools = await page.context().browser()!.newBrowserCDPSession();
  const counts: number[] = [];
  tools.on("Tracing.dataCollected", ({ value }) => {
    for (const { args } of value as { args?: { elementCount?: number } }[]) {
      if (args?.elementCount !== undefined) counts.push(args.elementCount);
    }
  });
  // Listens before the trace starts, so that its end can't be missed.
  const ended = new Promise<unknown>((resolve) => tools.once("Tracing.tracingComplete", resolve));
  await tools.send("Tracing.start", {
    transferMode: "ReportEvents",
    traceConfig: { includedCategories: ["devtools.timeline"] },
  });
  await act();
  await tools.send("Tracing.end");
  // Tracing.end only asks for the end. The events arrive afterwards, and the counts are complete
  // once tracingComplete has come.
  await ended;
  return counts;
}
