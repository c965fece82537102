import { expect, test } from "vitest";
import { MarkdownBlocks } from "./markdown-blocks";
import { markdownSyntax } from "./markdown-syntax";

test("a text that takes long to draw rests before it grows on, but its end comes at once", () => {
  let now = 0;
  const reader = new MarkdownBlocks(markdownSyntax, () => now);
  const read = (text: string, isGrowing = true) =>
    reader
      .update(text, isGrowing)
      .map(({ source }) => source)
      .join("");
  expect(read("Tea")).toBe("Tea");
  now = 100;
  expect(reader.drawn()).toBe(300);
  expect(read("Tea is")).toBe("Tea");
  now = 400;
  expect(read("Tea is")).toBe("Tea is");
  now = 500;
  reader.drawn();
  expect(read("Tea is hot.", false)).toBe("Tea is hot.");
  expect(read("Coffee")).toBe("Coffee");
});
