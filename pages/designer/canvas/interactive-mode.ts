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
