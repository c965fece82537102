/*
 * Follows one run through a failure, a success and a second failure, the first with the panel
 * closed and the others with it open, and checks where each failure is told.
 */
import { act, screen } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { toasts$ } from "#/pages/kit/toast";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { BlockRun } from "./block-run";
import { RunPanel } from "./run-panel";

afterEach(leaveUser);

test("a run that fails is told where people look, and leaves no older result", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  const run = new BlockRun();
  const blockInfo$ = cell({ blockName: "brew", inputHandleDefs: [] });
  await renderForUser(
    <RunPanel projectId="tea" block={{ $: { blockInfo: blockInfo$ } } as never} run={run} />,
  );
  // The rejected promise stands for a run that fails in the cloud.
  const fail = () => act(() => run.start(async () => Promise.reject(new Error("The kettle is empty"))));
  await fail();
  expect(toasts$.peek()).toHaveLength(1);
  // Cleared, so that the last check sees later toasts only.
  act(() => toasts$.set([]));

  await press("Run");
  await act(() => run.start(async () => ({ tea: "green" })));
  await screen.findByText(/green/);
  await fail();
  await screen.findByText(/The kettle is empty/);
  // The second failure has taken the result "green" away, so the tab has nothing to show.
  expect(screen.getByRole("tab", { name: "Outputs" }).getAttribute("aria-disabled")).toBe("true");
  expect(toasts$.peek()).toEqual([]);
});
