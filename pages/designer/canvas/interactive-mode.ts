import type { Writable } from "#/base/cell";
import { tryParseJson } from "#/base/json";
import { persistedCell } from "#/base/persisted-cell";

/** With a mouse, a drag moves the canvas and the wheel zooms; on a touchpad, a drag selects and two fingers move. */
export type InteractiveMode = "mouse" | "touchpad";

export const interactiveMode$: Writable<InteractiveMode> = persistedCell({
  key: "zv-interactiveMode",
  read: (text) => (tryParseJson(text ?? "") === "mouse" ? "mouse" : "touchpad"),
  write: (mode) => JSON.stringify(mode),
});

/** What a drag and the wheel do, as the canvas kit wants to be told. */
export const gestures = {
  mouse: { panOnDrag: true, panOnScroll: false, selectionOnDrag: false, selectionKeyCode: "Shift" },
  touchpad: { panOnDrag: [1], panOnScroll: true, selectionOnDrag: true, selectionKeyCode: null },
};
