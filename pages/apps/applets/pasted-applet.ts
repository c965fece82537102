import { equalData } from "#/base/equality";
import { namesSecret } from "#/pages/client/vault-reference";
import { USER_STORAGE_PATH } from "#/pages/client/workspace-paths";
import { valueOf } from "../run-form/input-values";
import type { AppletData } from "./applet-data";

/**
 * What an applet from the clipboard brings along, which anybody may have put there. Its runs hand over what its inputs name of
 * the user's vault and files, so it names only what they give to the same block already.
 */
export function asPasted(applet: AppletData, own: readonly AppletData[]): AppletData {
  const { packageId, blockName, presetInputs } = applet;
  if (!presetInputs) return applet;
  const given = own.filter((each) => each.packageId === packageId && each.blockName === blockName);
  const kept = Object.entries(presetInputs).filter(
    ([handle, value]) =>
      !namesWhatIsUsers(value) ||
      given.some((each) => equalData(valueOf(each.presetInputs ?? {}, handle), value)),
  );
  return { ...applet, presetInputs: Object.fromEntries(kept) };
}

const namesWhatIsUsers = (value: unknown): boolean =>
  namesSecret(value) || JSON.stringify(value).includes(`"${USER_STORAGE_PATH}/`);
