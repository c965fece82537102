/*
 * Drives one mounted hook through a chain of steps and checks what it reports after each, first
 * for pages that hide the column and then for dragged widths. Nothing is reset within a test, so
 * every expectation starts from the state that the one before it has left, and their order
 * matters.
 */
import { act, renderHook } from "@testing-library/react";
import { MemoryRouter } from "react-router";
import { expect, test } from "vitest";
import { sideNavWidth$ } from "./side-nav-width";
import { useSideNav } from "./use-side-nav";

test("the side navigation comes back as the user left it, whatever pages have hidden it meanwhile", () => {
  const { result, unmount } = renderHook(useSideNav, { wrapper: MemoryRouter });
  const isOpenAfter = (...steps: (() => void)[]) => {
    for (const step of steps) act(step);
    return result.current.isOpen;
  };
  let showAgain = () => {};
  const hide = () => (showAgain = result.current.hide({ animated: false }));
  // The new page hides before the former one lets go, so the count of hiding pages goes 1, 2, 1
  // and the column doesn't flash open between them.
  const leaveForAnother = () => {
    const leave = showAgain;
    hide();
    leave();
  };
  const { toggle } = result.current;

  expect(isOpenAfter(hide)).toBe(false);
  expect(isOpenAfter(leaveForAnother)).toBe(false);
  expect(isOpenAfter(() => showAgain())).toBe(true);
  expect(isOpenAfter(toggle, hide, () => showAgain())).toBe(false);
  expect(isOpenAfter(toggle)).toBe(true);
  unmount();
});

test("dragging its edge resizes the side navigation, and far to the left hides it as it was before", () => {
  const { result, unmount } = renderHook(useSideNav, { wrapper: MemoryRouter });
  const after = (width: number) => {
    act(() => result.current.resize(width, 270));
    return [sideNavWidth$.peek(), result.current.isOpen];
  };
  // At 110 the column closes and its width goes back to the 270 that was passed as the width
  // before; 150 and 900 are held to 200 and 500.
  expect([300, 150, 110, 121, 900].map(after)).toEqual([
    [300, true],
    [200, true],
    [270, false],
    [200, true],
    [500, true],
  ]);
  unmount();
});
