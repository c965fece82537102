import { designerClasses } from "#/pages/designer/core/page-markers";
import type { ValueWidgetStore } from "#/pages/flow/handles/value-widget-store";
import styles from "./value-widget.module.css";

const entry = "input:not([type=checkbox], :read-only), textarea:not(:read-only)";
/** The choice of a kind comes before the value of it. */
const choice = `[aria-haspopup]:not(:disabled, .${styles.kind} *)`;

/** After a value has been set, opens what is below it, and adds a first field or item there. */
export function addFirstPart({ contents$, isExpandable$, collapsed$ }: ValueWidgetStore): void {
  if (!isExpandable$.peek()) return;
  collapsed$.set(false);
  const contents = contents$.peek();
  if (contents?.children().length !== 0) return;
  if (contents.kind === "array") contents.addItem();
  if (contents.kind === "object") contents.addField();
}

/**
 * Leads on to what is about to take the place of an element: selects a text to type over, there or in the row below, or
 * opens a choice.
 */
export function goOnEditing(element: HTMLElement): void {
  const place = element.closest(`.${styles.place}, .${designerClasses.handleRow} > *`)!;
  const row = element.closest(`.${designerClasses.handleRow}`);
  // By then the view has been drawn anew, and no key that the user presses next is lost.
  queueMicrotask(() => {
    const control =
      place.querySelector<HTMLElement>(`${entry}, ${choice}, [role=switch]`) ??
      row?.nextElementSibling?.querySelector<HTMLElement>(entry);
    control?.focus({ preventScroll: true });
    if (control instanceof HTMLInputElement) control.select();
    if (control?.ariaHasPopup) control.click();
  });
}
