/*
 * Works out the title, description and icon to show for an applet, either once with `lookOf` or in
 * a component that follows changes with `useAppletLook`.
 */
import { shownLine } from "#/base/foreign-text/shown-line";
import { useValue } from "#/pages/kit/use-value";
import type { AppletStore } from "./applet-store";

interface AppletLook {
  readonly title: string;
  readonly description: string;
  readonly icon: string | undefined;
}

/** How an applet shows: as the user calls it, or else as its block does. */
export function lookOf({ $ }: AppletStore): AppletLook {
  const { title, description, icon, blockName } = $.data$.peek();
  const known = $.block$.peek();
  const block = known.kind === "known" ? known.block : undefined;
  // Empty texts fall through as well as missing ones. Until the block is known, its bare name
  // serves as the title.
  return {
    title: shownLine(title || block?.title || blockName),
    description: shownLine(description || block?.description || ""),
    icon: icon || block?.icon,
  };
}

export function useAppletLook(applet: AppletStore): AppletLook {
  // `lookOf` only peeks and so subscribes to nothing. These two calls are what renders the
  // component again.
  useValue(applet.$.data$);
  useValue(applet.$.block$);
  return lookOf(applet);
}
