import { useSyncExternalStore } from "react";

const mobileLayoutMaxWidth = 900;
const narrowWindow = matchMedia(`(max-width: ${mobileLayoutMaxWidth}px)`);

/** Whether the window is so narrow that the side navigation becomes a drawer. */
export function useIsMobileLayout(): boolean {
  return useSyncExternalStore(subscribe, () => narrowWindow.matches);
}

function subscribe(notify: () => void) {
  narrowWindow.addEventListener("change", notify);
  return () => narrowWindow.removeEventListener("change", notify);
}
