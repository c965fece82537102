/*
 * Drives a number field that starts at 0.28 by keys and changes, to see that steps stay clean and
 * exponents can be typed.
 */
import { fireEvent, screen } from "@testing-library/react";
import { useState } from "react";
import { afterEach, expect, test } from "vitest";
import { renderInEnglish } from "../render-in-english";
import { NumberInput } from "./number-input";

// One test puts a function of its own there, which would otherwise stay for later tests.
afterEach(() => {
  Reflect.deleteProperty(document, "execCommand");
});

function Temperature() {
  const [value, setValue] = useState<number | undefined>(0.28);
  return <NumberInput value={value} step={0.01} onChange={setValue} />;
}

test("a step through decimal fractions leaves no tail", () => {
  renderInEnglish(<Temperature />);
  const field = screen.getByRole<HTMLInputElement>("textbox");
  fireEvent.keyDown(field, { key: "ArrowUp" });
  expect(field.value).toBe("0.29");
});

test("a number is taken with its exponent", () => {
  renderInEnglish(<Temperature />);
  const field = screen.getByRole<HTMLInputElement>("textbox");
  const type = (text: string) => fireEvent.change(field, { target: { value: text } });
  document.execCommand = (_command, _shown, text) => type(`${field.value}${text}`);
  type("1");
  fireEvent.keyDown(field, { key: "e" });
  // The key has added "E" by now, so this makes "1E3", which blur turns into plain digits.
  type(`${field.value}3`);
  fireEvent.blur(field);
  expect(field.value).toBe("1,000");
});
