import { mediaHook } from "./media-hook";

/** Whether the page is on a phone, where there is no room for an editor. */
export const useIsCoarseMobile = mediaHook("(max-width: 767px) and (hover: none) and (pointer: coarse)");
