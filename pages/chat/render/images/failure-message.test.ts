/*
 * Checks the wording people get for a failed picture, and that a very long failure is read
 * quickly.
 */
import { expect, test } from "vitest";
import { countWork } from "#/base/count-work";
import { createPageI18n } from "#/texts/page-texts";
import { knownFailureMessage } from "./failure-message";

const wrapped = "Connector action execution failed";

// The last case holds the wrapper text too, so it proves that missing credits are looked for
// before known failures.
test.each([
  { failure: "No words, please", told: "No words, please" },
  {
    failure: wrapped,
    told: "The image was not generated this time. You can try again with the same images and prompt.",
  },
  {
    failure: `${wrapped}: HTTP 402 insufficient balance`,
    told: "Your account balance is insufficient. Please recharge and try again.",
  },
])("who gets no picture because of $failure reads why", async ({ failure, told }) => {
  const { t } = await createPageI18n("en");
  expect(knownFailureMessage(failure, t)).toBe(told);
});

test("a failure of thousands of words is read in a moment", async () => {
  const { t } = await createPageI18n("en");
  // Seven characters 2000 times, 14,000 in all, which must come back unchanged.
  const failure = "图片URL无法".repeat(2000);
  // Counting starts after the texts have loaded, so only the reading is measured.
  const workedMs = countWork();
  expect(knownFailureMessage(failure, t)).toBe(failure);
  expect(workedMs()).toBeLessThan(1000);
});
