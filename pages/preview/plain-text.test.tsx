import { render } from "@testing-library/react";
import { expect, test } from "vitest";
import { TextLines } from "./plain-text";

test.each([
  ["नमस्ते", true],
  ["สวัสดี", true],
  ["𓀀𓀁", false],
])("a text of hundreds of words like %s can be read: %s", (word, isShown) => {
  const { container } = render(<TextLines text={`${word} `.repeat(400)} />);
  expect(container.textContent.includes(word)).toBe(isShown);
});

test.each(["\n", "\r\n", "\u2028"])(
  "a long text whose lines end with %j is all there, in few pieces",
  (end) => {
    const text = `tea${end}`.repeat(10_000);
    const { container } = render(<TextLines text={text} />);
    expect(container.textContent).toBe(text);
    expect(container.childElementCount).toBeLessThanOrEqual(100);
  },
);
