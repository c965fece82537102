/** Tells whether one can write in what an event has met. */
export function isEditable(target: EventTarget | null): boolean {
  const element = target as HTMLElement;
  return element.isContentEditable || /^(INPUT|TEXTAREA)$/.test(element.tagName);
}
