import { useSyncExternalStore } from "react";

const phone = matchMedia("(max-width: 767px) and (hover: none) and (pointer: coarse)");

/** Whether the page is on a phone, where there is no room for an editor. */
export function useIsCoarseMobile(): boolean {
  return useSyncExternalStore(subscribe, () => phone.matches);
}

function subscribe(notify: () => void) {
  phone.addEventListener("change", notify);
  return () => phone.removeEventListener("change", notify);
}
