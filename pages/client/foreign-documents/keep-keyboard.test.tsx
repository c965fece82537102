/*
 * Presses at x = 50, beside a frame that spans 100 to 400, which makes it inert, then brings the
 * pointer to x = 200 and expects it open again.
 */
import { fireEvent } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { keepKeyboard } from "./keep-keyboard";

test.each([
  ["mouse", "pointermove"],
  ["touch", "pointerdown"],
])("who comes to a frame by %s after a press elsewhere is let in", (pointerType, coming) => {
  const frame = document.body.appendChild(document.createElement("iframe"));
  vi.spyOn(frame, "getBoundingClientRect").mockReturnValue(new DOMRect(100, 100, 300, 200));
  const leave = keepKeyboard(frame, () => {});
  const point = (type: string, clientX: number) =>
    fireEvent(document.body, new PointerEvent(type, { bubbles: true, pointerType, clientX, clientY: 150 }));
  point("pointerdown", 50);
  expect(frame.inert).toBe(true);
  point(coming, 200);
  expect(frame.inert).toBe(false);
  // Takes the listeners off the window, which both cases share.
  leave();
  frame.remove();
});
