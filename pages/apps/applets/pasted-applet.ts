import { equalData } from "#/base/equality";
import { vaultReferencesIn } from "#/pages/client/vault-reference";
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

/** A secret without its wrapping, as inputs for secrets take it, too. */
const bareSecret = /"[A-Z][A-Za-z]*,[^\s",][^",]*,[^\s",][^",]*"/;

function namesWhatIsUsers(value: unknown): boolean {
  const text = JSON.stringify(value);
  return (
    vaultReferencesIn(value).length > 0 || bareSecret.test(text) || text.includes(`"${USER_STORAGE_PATH}/`)
  );
}
