import { render } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { endLoading } from "./end-loading";

test("a picture that never ends is given up with its image", () => {
  vi.useFakeTimers();
  vi.spyOn(HTMLImageElement.prototype, "complete", "get").mockReturnValue(false);
  const { container, unmount } = render(<img ref={endLoading} src="https://a.test/endless.png" alt="" />);
  const image = container.querySelector("img")!;
  vi.runAllTimers();
  expect(image.hasAttribute("src")).toBe(true); // others only take long
  unmount();
  vi.runAllTimers();
  expect(image.hasAttribute("src")).toBe(false);
  vi.useRealTimers();
  vi.restoreAllMocks();
});
