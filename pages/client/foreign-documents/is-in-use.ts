/** Tells whether the user has just done something in a frame. */
export function isInUse(frame: Element): boolean {
  const { activeElement, defaultView: page } = frame.ownerDocument;
  return activeElement === frame && page!.navigator.userActivation.isActive;
}
