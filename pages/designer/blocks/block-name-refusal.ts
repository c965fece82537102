import type { NamedManifestType } from "#/pages/flow/model/identifiers";
import { NameError } from "#/pages/flow/workspace/files/new-name";
import type { PackageEditor } from "#/pages/flow/workspace/files/package-editor";
import type explorerTexts from "#/texts/source/explorers";

type Refusal = keyof typeof explorerTexts & `explorers.dir${"Invalid" | "Banned" | "Exists"}`;

/** Why a new flow or block can't have a name, which is that of its folder too. An empty one is no name yet. */
export function blockNameRefusal(
  editor: Pick<PackageEditor, "checkName">,
  type: NamedManifestType,
  name: string,
): Refusal | undefined {
  if (name === "") return undefined;
  if (name === "__proto__") return "explorers.dirBanned";
  try {
    editor.checkName(type, name);
    return undefined;
  } catch (error) {
    if (!(error instanceof NameError)) throw error;
    return error.problem === "taken" ? "explorers.dirExists" : "explorers.dirInvalid";
  }
}
