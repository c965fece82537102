import { render } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { endLoading } from "./end-loading";

test("a picture that never ends is given up after a while, or with its image", () => {
  vi.useFakeTimers();
  vi.spyOn(HTMLImageElement.prototype, "complete", "get").mockReturnValue(false);
  const onError = vi.fn();
  const show = () =>
    render(<img ref={endLoading} src="https://a.test/endless.png" alt="" onError={onError} />);
  const first = show();
  const image = first.container.querySelector("img")!;
  first.unmount();
  vi.runAllTimers();
  expect([image.hasAttribute("src"), onError.mock.calls.length]).toEqual([false, 0]);

  const second = show();
  vi.runAllTimers();
  expect(onError).toHaveBeenCalledOnce();
  second.unmount();
  vi.useRealTimers();
  vi.restoreAllMocks();
});
