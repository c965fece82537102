/*
 * Checks two rules for built-in skills: which cards a list of packages yields, with their titles
 * and categories, and which skills a user's choice leaves on.
 */
import { expect, test } from "vitest";
import type { BuiltInSkillsConfig } from "#/contracts/chat-data/skill";
import { isSkillEnabled } from "./built-in-skills-choice";
import { builtInSkillCards } from "./skill-cards";
import { builtInSkillsPackage } from "./skill-package";

test("each built-in skill has a card in its category", () => {
  // The blank title makes the expected card titles below fall back to the names.
  const skill = (name: string) => ({ name, title: " ", description: "" });
  const names = ["ecommerce-agent", "my-agent", "gpt-image-2", "gpt-image-20"];
  const packages = [
    builtInSkillsPackage,
    { ...builtInSkillsPackage, builtIn: false },
    { ...builtInSkillsPackage, packageName: "more", matchedSkills: names.map(skill) },
  ];
  const cards = builtInSkillCards(packages);
  expect(cards[0]).toMatchObject({
    key: "zavik-builtin-image-skills:image-generation",
    displayName: "image-generator",
    title: "GPT Image 2",
    category: "image",
  });
  // The first 13 cards belong to the built-in package. Its copy with builtIn false adds none, so
  // the four named skills follow directly. "gpt-image-20" lands in "other", so sharing a beginning
  // with "gpt-image-2" isn't enough.
  expect(cards.slice(13).map(({ title, category }) => `${title}: ${category}`)).toEqual([
    "ecommerce-agent: commerce",
    "my-agent: workflow",
    "gpt-image-2: image",
    "gpt-image-20: other",
  ]);
});

test.each<[BuiltInSkillsConfig, string[]]>([
  [{ mode: "all" }, ["a", "b", "image-generation"]],
  [{ mode: "include", skillNames: ["a"] }, ["a", "image-generation"]],
  [{ mode: "exclude", skillNames: ["a", "image-generation"] }, ["b", "image-generation"]],
])("with %j these are on: %j", (config, enabled) => {
  const skills = ["a", "b", "image-generation"];
  // "image-generation" stays on even when it isn't included or is expressly excluded.
  expect(skills.filter((name) => isSkillEnabled(config, name))).toEqual(enabled);
});
