/*
 * Checks with the English texts that an opening is put before the user's words, that it replaces
 * one of an earlier skill, and that quotes in those words do no harm.
 */
import { expect, test } from "vitest";
import { createPageI18n } from "#/texts/page-texts";
import { beginWithSkill } from "./begin-with-skill";

const { t$ } = await createPageI18n("en");

test.each([
  ["", 'Use the "Posters" skill: '],
  ["A red bottle", 'Use the "Posters" skill: A red bottle'],
  ['Use the "Main images" skill: ', 'Use the "Posters" skill: '],
  ['Use the "Main images" skill: a "red" bottle', 'Use the "Posters" skill: a "red" bottle'],
])("whoever has written %j and chooses a skill keeps the words", (written, text) => {
  expect(beginWithSkill("Posters", written, t$.value)).toBe(text);
});
