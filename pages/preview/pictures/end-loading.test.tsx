/*
 * Checks that an image which never completes keeps its src while it is mounted and loses it after
 * the unmount.
 */
import { render } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { ComingPicture } from "./coming-picture";

test("a picture that never ends is given up with its image", () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  vi.useFakeTimers();
  // endLoading leaves a complete image alone, so this one must stay unfinished.
  vi.spyOn(HTMLImageElement.prototype, "complete", "get").mockReturnValue(false);
  const { container, unmount } = render(<ComingPicture url="https://a.test/endless.png" />);
  const image = container.querySelector("img")!;
  vi.runAllTimers();
  expect(image.hasAttribute("src")).toBe(true); // others only take long
  unmount();
  // The src goes in a timeout that the unmount sets.
  vi.runAllTimers();
  expect(image.hasAttribute("src")).toBe(false);
});
