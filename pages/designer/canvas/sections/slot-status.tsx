/*
 * Follows one slot through a run and shows its status with the number of successes, or nothing
 * while it is idle.
 */
import { useEffect, useState } from "react";
import { derive, observe } from "#/base/cell";
import type { NodeRun } from "#/pages/designer/core/run/node-run";
import { StatusIcon } from "#/pages/designer/kit/status-icon";
import { statusText } from "#/pages/designer/kit/status-text";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useDesigner } from "../designer-context";
import { idleSlot, nextSlotStatus } from "./slot-run";

interface SlotStatusProps {
  readonly run: NodeRun;
  readonly slotNodeId: string;
}

/** How the flow in a slot fares, and how often it has succeeded since the whole was started. */
export function SlotStatus({ run, slotNodeId }: SlotStatusProps) {
  const words = useDesignerTexts();
  const { runStatus$ } = useDesigner();
  const [slot, setSlot] = useState(idleSlot);
  // The count can't be read from the run: it grows here by one for each success that is reported,
  // so running, success, running, success gives 2. When the whole run turns to running, it starts
  // again from idleSlot. The updater function matters, as the effect doesn't depend on slot and
  // would otherwise add to an old count.
  useEffect(() => {
    const status$ = derive(() => run.slotStatus(slotNodeId));
    const stops = [
      status$.subscribe((status) => setSlot((former) => nextSlotStatus(former, status))),
      observe(runStatus$, (status) => status === "running" && setSlot(idleSlot)),
    ];
    return () => stops.forEach((stop) => stop());
  }, [run, runStatus$, slotNodeId]);
  const { status, count } = slot;
  if (status === "idle") return null;
  return (
    <span role="status">
      <StatusIcon status={status} /> {statusText(words, { status, count })}
    </span>
  );
}
