import type { Dispose } from "#/base/lifetime";

/**
 * Lets keys take back or repeat typing only in the field that has the keyboard. By itself, the browser then turns to the
 * last field in which anybody wrote, wherever that is, and what was taken back there is saved.
 */
export function keepUndoInField(): Dispose {
  const guard = (event: InputEvent) => {
    const isHistory = event.inputType === "historyUndo" || event.inputType === "historyRedo";
    if (isHistory && event.target !== document.activeElement) event.preventDefault();
  };
  addEventListener("beforeinput", guard, true);
  return () => removeEventListener("beforeinput", guard, true);
}
