/*
 * Checks that the messages suggested to users, in the greeting's lists and in the prompt examples,
 * lead to the scripts meant for them.
 */
import { expect, test } from "vitest";
import { deploymentSettings } from "../addresses";
import { listPromptExamples } from "./prompt-examples";
import { ReplyScripts } from "./reply-scripts";

const scripts = new ReplyScripts();

test.each(["en", "zh"] as const)(
  "everything that the greeting offers in %s gets the reply it promises",
  (language) => {
    const list = ["answers", "work", "pictures", "trouble"]
      .map((kind) => scripts.suggestions(kind, language))
      .join("\n");
    const offers = [...list.matchAll(/“(.+?)”/g)].map(([, offer = ""]) => offer);
    expect(offers.length).toBeGreaterThan(15);
    // If a longer phrase of another script won the choice, that script's own offer, or undefined,
    // would stand in this list instead.
    expect(offers.map((text) => scripts.choose({ text }).try?.say)).toEqual(offers);
  },
);

test("every prompt of the first page has a reply of its own", () => {
  const examples = listPromptExamples(
    deploymentSettings(() => 1),
    { limit: 100, skip: 0 },
  );
  const titles = examples.map(({ prompt }) => scripts.choose({ text: prompt }).title);
  // Two prompts that reach the same script share its title, which makes the set smaller than the
  // list.
  expect(new Set(titles).size).toBe(examples.length);
});
