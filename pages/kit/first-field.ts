/** What gets the keyboard where something is to be filled in. */
export function firstField(place: Element | null): HTMLElement | null | undefined {
  return place?.querySelector<HTMLElement>(":is(input, textarea):not(:disabled, [aria-hidden])");
}
