/*
 * Plays the host with a few mocked calls and an emitter, and walks the section from the check
 * through the download to the restart. The button's label changes with the status, so each press
 * also proves that the step before it has led on.
 */
import { act } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { EventEmitter } from "#/base/event-emitter";
import type { UpdateStatus } from "#/contracts/host/updates";
import { beginWork } from "#/pages/client/unfinished-work";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { AboutSection } from "./about-section";

afterEach(leaveUser);

test("each step to a new version can be taken, after a failure too, and no restart ends uploads before the user agrees", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  const serverEvents = new EventEmitter<{ statusChanged: UpdateStatus }>();
  const updates = {
    serverEvents,
    // Without a current version the view has no `app`, so the section doesn't take the program for
    // one that isn't installed, and the steps stay open.
    getUpdateState: async () => ({ status: { status: "idle" } }),
    checkForUpdate: vi.fn(async () => ({ hasUpdate: true })).mockRejectedValueOnce(new Error("cut off")),
    downloadUpdate: vi.fn(async () => {}),
    quitAndInstall: vi.fn(async () => {}),
  };
  await renderForUser(<AboutSection updateService={updates as never} />);
  await press("Check for updates");
  // The first check is rejected with "cut off"; the button must offer the check again.
  await press("Check for updates");
  expect(updates.checkForUpdate).toHaveBeenCalledTimes(2);

  act(() => serverEvents.emit("statusChanged", { status: "available", version: "2.0.0" }));
  await press("Download update");
  expect(updates.downloadUpdate).toHaveBeenCalledOnce();

  act(() => serverEvents.emit("statusChanged", { status: "downloaded", version: "2.0.0" }));
  // One piece of unfinished work makes the restart ask first. "Cancel" leaves the count of
  // restarts at 0, "Update" brings it to 1.
  const endWork = beginWork({ count: () => 1, giveUp: async () => {} });
  for (const [answer, restarts] of [
    ["Cancel", 0],
    ["Update", 1],
  ] as const) {
    await press("Restart to install update");
    await press(answer);
    expect(updates.quitAndInstall).toHaveBeenCalledTimes(restarts);
  }
  endWork();
});
