/*
 * Checks that a single arrow key on the hue slider makes the input report a six-digit upper-case
 * code, whether it starts without a value or with a word that is no hex code.
 */
import { act, fireEvent, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { renderInEnglish } from "../render-in-english";
import { ColourInput } from "./colour-input";

test.each([undefined, "red"])("from %s, the hue alone leads to a colour", async (value) => {
  const onChange = vi.fn();
  renderInEnglish(<ColourInput value={value} onChange={onChange} />);
  await act(async () => fireEvent.click(screen.getByRole("button")));
  fireEvent.keyDown(screen.getByRole("slider", { name: "Hue" }), { keyCode: 39 });
  expect(onChange).toHaveBeenCalledWith(expect.stringMatching(/^#[\dA-F]{6}$/));
});
