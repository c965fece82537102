/*
 * Checks which names are accepted, and how names for copies and new blocks are derived from
 * existing names or titles.
 */
import { expect, test } from "vitest";
import { defaultBlockNameFromTitle, findNameProblem, freeNameFor, nameOfCopy } from "./manifest-name";

/**
 * `isTaken` compares exactly, so "Main" itself is free here, yet as a title it becomes "main" and
 * then has to move on to "main-2".
 */
const taken = ["main", "main-copy", "+slotflow#1"];
const isTaken = (name: string) => taken.includes(name);

test.each([
  ["Ablauf 2", undefined],
  ["+slotflow#2", undefined],
  ["", "empty"],
  ["  ", "empty"],
  ["main", "taken"],
  ["..", "invalid"],
  ["../main", "invalid"],
  ["a\\b", "invalid"],
  ["__proto__", "invalid"],
  ["a ", "invalid"],
])("the name %j is %s", (name, problem) => {
  expect(findNameProblem(name, isTaken)).toBe(problem);
});

test("new names are free", () => {
  // "other" is free and stays as it is; "main" and "main-copy" are both taken, so the suffix is
  // added twice.
  expect([nameOfCopy("other", isTaken), nameOfCopy("main", isTaken)]).toEqual(["other", "main-copy-copy"]);
});

test.each([
  ["Resize Image #2", "resize_image"],
  ["  a\tb #1 #2", "a_b"],
  ["图片 Resize!", "_resize"],
  ["天气", ""],
  ["Python #3", ""],
  ["python-3", "python-3"],
])("a block made of the node %j is first called %j", (title, name) => {
  expect(defaultBlockNameFromTitle(title)).toBe(name);
});

test.each([
  ["Product photos", "product-photos"],
  ["  Zoë’s *new* Café! ", "zoes-new-cafe"],
  ["Main", "main-2"],
  ["商品图片", "block-1"],
  ["订单 2027", "block-1"],
  ["", "block-1"],
])("the folder of a new block with the title %j is called %j", (title, name) => {
  expect(freeNameFor(title, isTaken)).toBe(name);
});
