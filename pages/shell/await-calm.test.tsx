/*
 * Steps a faked clock by hand and counts the clicks that reach a button.
 */
import { expect, test, vi } from "vitest";
import { awaitCalmOnNewPage } from "./await-calm";

test("whoever clicks on and on presses nothing on a page that another one has opened or brought back, until they pause", () => {
  const now = vi.spyOn(performance, "now").mockReturnValue(0);
  const button = document.body.appendChild(document.createElement("button"));
  const pressed = vi.fn();
  button.addEventListener("click", pressed);
  awaitCalmOnNewPage(1000, true);
  now.mockReturnValue(100);
  // This key presses nothing, yet it starts the second anew at 100, so the press at 1050 is still
  // refused.
  button.dispatchEvent(new KeyboardEvent("keydown", { key: "a", bubbles: true }));
  const pressAt = (ms: number) => {
    now.mockReturnValue(ms);
    for (const name of ["pointerdown", "mousedown", "click"]) {
      button.dispatchEvent(new MouseEvent(name, { bubbles: true, cancelable: true }));
    }
    return pressed.mock.calls.length;
  };
  // The counts add up. The refused press at 2800 moves the end to 3800, so 3900 is the first to
  // count.
  expect([1050, 1100, 1900, 2800, 3900, 3950].map(pressAt)).toEqual([0, 0, 0, 0, 1, 2]);
  now.mockReturnValue(5000);
  document.dispatchEvent(new Event("visibilitychange"));
  expect([5120, 5500].map(pressAt)).toEqual([2, 3]);
  button.remove();
  now.mockRestore();
});
