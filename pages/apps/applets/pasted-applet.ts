import { offeredTexts } from "#/base/foreign-text/offered-text";
import { withoutHidden } from "#/base/foreign-text/without-hidden";
import { tryParseJson } from "#/base/json";
import { mapTexts } from "#/base/map-texts";
import { namesUserData } from "#/pages/client/names-user-data";
import { isOwnCopy } from "#/pages/client/own-copy";
import { roomForValues } from "#/pages/flow/workspace/registry/offered-input";
import { type AppletData, parseAppletClipboard } from "./applet-data";

/**
 * The applet that a clipboard holds, which any page may have put there. Its runs hand over what its inputs name of the
 * user's vault and files, so only the user's own copies name any. Nor do others bring what no field could show, or nobody would
 * see there.
 */
export async function pastedApplet(text: string): Promise<AppletData | undefined> {
  const applet = parseAppletClipboard(text);
  if (!applet || (await isOwnCopy(tryParseJson(text)))) return applet;
  const { title = "", description = "", presetInputs = {} } = applet;
  const offered = offeredTexts();
  const hasRoom = roomForValues();
  const kept = Object.entries(presetInputs).filter(([, value]) => hasRoom(value) && !namesUserData(value));
  return {
    ...applet,
    isUntried: true,
    ...(title && { title: offered(title) }),
    ...(description && { description: offered(description) }),
    ...(applet.presetInputs && { presetInputs: mapTexts(Object.fromEntries(kept), withoutHidden) }),
  };
}
