/*
 * Compares the time the page needs to lay out 4000 letters without a font with the time for 4000
 * Latin and Cyrillic ones.
 */
import { expect, test } from "vitest";
import { openApp, startTestCloud } from "./open-app";

test("letters for which there is no font are drawn as fast as others", async () => {
  const { page } = await openApp({ cloud: await startTestCloud(), user: "alex" });
  const layoutMs = (text: string) =>
    page.evaluate((content) => {
      const times = Array.from({ length: 3 }, () => {
        const place = document.body.appendChild(document.createElement("p"));
        place.textContent = content;
        const start = performance.now();
        // Asking for the box forces the layout at once, within the measured time.
        place.getBoundingClientRect();
        const ms = performance.now() - start;
        place.remove();
        return ms;
      });
      // The fastest run is the one least disturbed by other work.
      return Math.min(...times);
    }, text);
  const slowness = async () => (await layoutMs("ᚠꀀ𓀀ߒ".repeat(1000))) / (await layoutMs("aяaя".repeat(1000)));
  await expect.poll(slowness, { timeout: 200_000 }).toBeLessThan(15);
});
