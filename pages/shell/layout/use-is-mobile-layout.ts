import { mediaHook } from "#/pages/kit/media-hook";

/** Whether the window is so narrow that the side navigation becomes a drawer. */
export const useIsMobileLayout = mediaHook("(max-width: 900px)");
