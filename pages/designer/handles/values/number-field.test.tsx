/*
 * Types texts one after another into a number field and checks what it shows after blur.
 */
import { fireEvent, screen } from "@testing-library/react";
import { useState } from "react";
import { expect, test } from "vitest";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { NumberEntry } from "./number-entry";

/**
 * Holds the value as an owner would, starting at 3.
 */
function Cups({ type }: { readonly type: string }) {
  const [value, setValue] = useState(3);
  return <NumberEntry value={value} schema={{ type }} disabled={false} onChange={setValue} />;
}

// In the first row "1" is taken, but "1.5" is refused for an integer, and the field then reports
// the former 3 again.
test.each([
  ["integer", ["1", "1.", "1.5"], "3"],
  ["number", ["1", "1e", "1e4", "1e40", "1e400"], "3"],
  ["integer", ["1", "1.", "1", "12"], "12"],
])("a field for a %s in which somebody types %j holds %s in the end", (type, texts, value) => {
  renderInEnglish(<Cups type={type} />);
  const field = screen.getByRole<HTMLInputElement>("textbox");
  fireEvent.focus(field);
  for (const text of texts) fireEvent.change(field, { target: { value: text } });
  fireEvent.blur(field);
  expect(field.value).toBe(value);
});
