import type { NodeRunStatus } from "#/pages/designer/core/run/run-status";

/** How the flow in a slot fares in the run that is shown. It may run many times in one. */
interface SlotRun {
  readonly status: NodeRunStatus;
  /** How often it has succeeded. */
  readonly count: number;
}

export const idleSlot: SlotRun = { status: "idle", count: 0 };

export function nextSlotStatus({ count }: SlotRun, status: NodeRunStatus): SlotRun {
  return { status, count: status === "success" ? count + 1 : count };
}
