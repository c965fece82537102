/*
 * Checks that a document counts as having its own background when a style, an attribute, a class
 * or a script sets one, and not when its prose merely mentions the word.
 */
import { expect, test } from "vitest";
import { hasOwnGround } from "./own-ground";

// In the last row "background" is followed by " of", not by a colon or an equals sign, so the
// pattern passes over it.
test.each([
  ["<style>.card { background: #fff }</style>", true],
  ['<p style="background-color:white">', true],
  ['<div class="rounded bg-white">', true],
  ['<table bgcolor="white">', true],
  ['<script>card.style.backgroundColor = "white"</script>', true],
  ["<style>p { color: red }</style>The background of this story", false],
])("a page with %s brings a ground of its own: %s", (html, expected) => {
  expect(hasOwnGround(html)).toBe(expected);
});
