/*
 * Checks how the entry for a plain string schema draws a text with a line break and a very long
 * one; the props are cast because only `schema` and `value` are given, which is enough while
 * nothing is edited.
 */
import { render, screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { inputEntryOf } from "./input-entries";
import type { InputEntryProps } from "./input-entry";

test("a text of several lines is shown with its breaks, which its next edit keeps", () => {
  const schema = { type: "string" };
  const { Entry } = inputEntryOf(schema);
  const value = "Dear all,\nthank you";
  render(<Entry {...({ schema, value } as unknown as InputEntryProps)} />);
  // A one-line input would drop the break from its value, and the two would differ.
  expect(screen.getByRole<HTMLTextAreaElement>("textbox").value).toBe(value);
});

test("a value that a field would take seconds to draw stands in an editor", () => {
  const schema = { type: "string" };
  const { Entry } = inputEntryOf(schema);
  const value = "กาแฟ".repeat(10_000);
  const { container } = render(<Entry {...({ schema, value } as unknown as InputEntryProps)} />);
  expect(container.querySelector("input, textarea")).toBeNull();
  expect(container.textContent).toBe(value);
});
