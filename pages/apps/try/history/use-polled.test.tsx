/*
 * Counts how often `usePolled` asks, with fake timers and a visibility that the test sets.
 */
import { act, renderHook } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { usePolled } from "./use-polled";

test("a window that nobody sees doesn't ask for news, and has them at once when somebody is back", async () => {
  vi.useFakeTimers();
  const visibility = vi.spyOn(document, "visibilityState", "get");
  const turn = (state: DocumentVisibilityState) => {
    visibility.mockReturnValue(state);
    document.dispatchEvent(new Event("visibilitychange"));
  };
  let asked = 0;
  const ask = async () => ++asked;
  const { result, unmount } = renderHook(() => usePolled(ask));
  await act(() => vi.advanceTimersByTimeAsync(5000));
  // Asked at once and again after 5000 ms, which makes two.
  expect(result.current.answer).toBe(2);
  turn("hidden");
  // The network's return mustn't wake the polling while the window is hidden, so the count stays
  // at 2 through the following hour.
  act(() => void dispatchEvent(new Event("online")));
  await act(() => vi.advanceTimersByTimeAsync(3_600_000));
  expect(asked).toBe(2);
  act(() => turn("visible"));
  await act(() => vi.advanceTimersByTimeAsync(0));
  expect(result.current.answer).toBe(3);
  unmount();
  // Unmounting has to clear the pending pause as well.
  expect(vi.getTimerCount()).toBe(0);
});
