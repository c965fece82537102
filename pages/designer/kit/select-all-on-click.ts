import type { PointerEvent } from "react";

/** Selects all text of a field at the end of the click that gives it the focus, unless the user selects some of it. */
export function selectAllOnClick({ currentTarget: field }: PointerEvent<HTMLInputElement>): void {
  if (field === document.activeElement) return;
  const select = () => {
    if (field.selectionStart === field.selectionEnd) field.select();
  };
  addEventListener("pointerup", select, { once: true });
}
