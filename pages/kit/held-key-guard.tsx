import { useLayoutEffect } from "react";
import { ignoreHeldKeys } from "./held-keys";

/** Stands in a popup, where the key that has opened it chooses nothing for as long as it is held. */
export function HeldKeyGuard() {
  useLayoutEffect(() => ignoreHeldKeys({ pressingOnly: true }), []);
  return null;
}
