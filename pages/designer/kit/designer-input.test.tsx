import { cleanup, fireEvent, render, screen } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { DesignerInput } from "./designer-input";
import { ReplacedTextContext } from "./replaced-text";

afterEach(cleanup);

test("a text keeps its lines when somebody edits it where there is room for one", () => {
  const write = vi.fn();
  render(<DesignerInput value={"Dear all,\nthank you"} onChange={write} />);
  const field = screen.getByRole<HTMLTextAreaElement>("textbox");
  fireEvent.change(field, { target: { value: `${field.value}!` } });
  expect(write).toHaveBeenLastCalledWith("Dear all,\nthank you!");
});

test("what somebody else has entered while the user typed is told when the user's text takes its place", () => {
  const told = vi.fn();
  const field = (value: string) => (
    <ReplacedTextContext value={(text) => told(text)}>
      <DesignerInput value={value} onCommit={() => {}} />
    </ReplacedTextContext>
  );
  const { container, rerender } = render(field("Mail"));
  const input = container.querySelector("input")!;
  const enter = (text: string) => fireEvent.input(input, { target: { value: text } });
  enter("Letters");
  fireEvent(input, new Event("change"));
  rerender(field("Letters"));
  expect(told).not.toHaveBeenCalled();

  enter("Post");
  rerender(field("By somebody else"));
  fireEvent(input, new Event("change"));
  expect(told).toHaveBeenCalledExactlyOnceWith("By somebody else");
});
