/*
 * Checks that long text is cut into pieces without losing a character, and that huge text is drawn
 * only in part.
 */
import { render } from "@testing-library/react";
import { expect, test } from "vitest";
import { TextLines } from "./plain-text";

test.each(["\n", "\r\n", "\u2028"])(
  "a long text whose lines end with %j is all there, in few pieces",
  (end) => {
    const text = `tea चाय ชา${end}`.repeat(10_000);
    const { container } = render(<TextLines text={text} />);
    expect(container.textContent).toBe(text);
    expect(container.childElementCount).toBeLessThanOrEqual(100);
  },
);

// A hundred lines to a piece make 10,000 pieces, of which the first step draws 2000.
test("of millions of lines those far off aren't drawn", () => {
  const { container } = render(<TextLines text={"a\n".repeat(1_000_000)} />);
  expect(container.querySelectorAll("span")).toHaveLength(2000);
});
