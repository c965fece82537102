import { fireEvent, render, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { DesignerInput } from "./designer-input";

test("a text keeps its lines when somebody edits it where there is room for one", () => {
  const write = vi.fn();
  render(<DesignerInput value={"Dear all,\nthank you"} onChange={write} />);
  const field = screen.getByRole<HTMLTextAreaElement>("textbox");
  fireEvent.change(field, { target: { value: `${field.value}!` } });
  expect(write).toHaveBeenLastCalledWith("Dear all,\nthank you!");
});
