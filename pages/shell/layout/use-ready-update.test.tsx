/*
 * Drives the hook with a stub of the update service, whose events come from a real emitter. One
 * test lets fake time pass to see the repeated looks and their recovery from failures, the other
 * sends statuses one by one to see which of them change the answer. Both unmount at the end, which
 * stops the timer and the listening.
 */
import { act, renderHook } from "@testing-library/react";
import { beforeEach, expect, test, vi } from "vitest";
import { EventEmitter } from "#/base/event-emitter";
import type { UpdateStatus } from "#/contracts/host/updates";
import type { HostServices } from "#/pages/client/host-services";
import { useReadyUpdate } from "./use-ready-update";

beforeEach(() => void vi.useFakeTimers());

test("a program that stays open gets a version that comes later, also when it began without a network", async () => {
  // Each failed look warns, and a day of them would fill the test's output.
  vi.spyOn(console, "warn").mockReturnValue();
  const serverEvents = new EventEmitter<{ statusChanged: UpdateStatus }>();
  const checkForUpdate = vi.fn().mockRejectedValue(new Error("offline"));
  // Downloading reports its end only through the event, which is what the hook listens to. The
  // promise alone wouldn't make it ready.
  const downloadUpdate = async () =>
    serverEvents.emit("statusChanged", { status: "downloaded", version: "2.0.0" });
  const updates = { serverEvents, checkForUpdate, downloadUpdate } as unknown as HostServices["updates"];

  const { result, unmount } = renderHook(() => useReadyUpdate(updates));
  const isReadyAfterADay = async () => {
    // The async variant lets the promises of a look settle between the timers. With one look an
    // hour, a day brings 24 of them after the one at mounting.
    await act(() => vi.advanceTimersByTimeAsync(24 * 60 * 60 * 1000));
    return result.current;
  };
  expect(await isReadyAfterADay()).toBe(false);
  // The rejections before this must not have stopped the timer, or no later look would find the
  // version.
  checkForUpdate.mockResolvedValue({ hasUpdate: true });
  expect(await isReadyAfterADay()).toBe(true);
  expect(checkForUpdate).not.toHaveBeenCalledWith(); // that would be a wish of the user, who sees it fail
  unmount();
  expect(vi.getTimerCount()).toBe(0);
});

test("a version waits for a restart until a newer one takes its place", () => {
  const serverEvents = new EventEmitter<{ statusChanged: UpdateStatus }>();
  // No update is reported, so the look at mounting never reaches `downloadUpdate`, which this stub
  // lacks.
  const checkForUpdate = async () => ({ hasUpdate: false });
  const updates = { serverEvents, checkForUpdate } as unknown as HostServices["updates"];
  const { result, unmount } = renderHook(() => useReadyUpdate(updates));
  const isReadyAfter = (status: UpdateStatus) => {
    act(() => void serverEvents.emit("statusChanged", status));
    return result.current;
  };
  expect(isReadyAfter({ status: "downloaded", version: "2.0.0" })).toBe(true);
  // A look in progress says nothing about the version that is already here, so the answer stays.
  // The same holds for the error below.
  expect(isReadyAfter({ status: "checking" })).toBe(true);
  // The newer version takes the place of 2.0.0 before it is downloaded, so there is nothing to
  // restart into until 3.0.0 has arrived.
  expect(isReadyAfter({ status: "available", version: "3.0.0" })).toBe(false);
  expect(isReadyAfter({ status: "downloading" })).toBe(false);
  expect(isReadyAfter({ status: "downloaded", version: "3.0.0" })).toBe(true);
  expect(isReadyAfter({ status: "error", error: "The installer didn't start" })).toBe(true);
  // Unlike "checking" and "error", this status counts as an answer and takes the readiness away.
  expect(isReadyAfter({ status: "not-available" })).toBe(false);
  unmount();
});
