import { createContext, useContext } from "react";
import type { Readable, Writable } from "#/base/cell";
import type { Dispose } from "#/base/lifetime";
import type { FileFilter } from "#/pages/flow/model/ui-options";
import type { InputWidgetPackage } from "#/pages/flow/workspace/input-widgets";

export interface PathRequest {
  readonly type: "file" | "save" | "directory";
  /** What is chosen so far. */
  readonly currentPath: string | undefined;
  /** Without them, every file can be chosen. */
  readonly filters: readonly FileFilter[] | undefined;
}

/** What a designer, or a form, gives the editors of values beside the values. */
export interface HandleEditor {
  /** Lets the user choose a file or folder. Answers nothing when they turn back. */
  readonly choosePath?: (request: PathRequest) => Promise<string | undefined>;
  /** Offers what people can have in a vault, in place of what this user has. */
  readonly offersVaultTemplates?: boolean;
  /** Leads to the vault, for what a result names of it. */
  readonly openVault?: () => void;
  /** Editors that packages bring. */
  readonly inputWidgets$?: Readable<readonly InputWidgetPackage[]>;
  /** Somebody has chosen such an editor, as "package::widget". */
  readonly onPackageWidget?: (reference: string) => void;
  /** Where only types are edited, wrong values are nobody's concern. */
  readonly hidesErrors?: boolean;
  /** How wide the settings beside a node are, in pixels: the same for all its rows. */
  readonly settingsWidth$?: Writable<number | undefined>;
  /** Brings settings that have opened beside a node into sight, unless the answer is called before. */
  readonly showSettings?: (panel: Element) => Dispose;
  /** How large the canvas is drawn. */
  readonly zoom$?: Readable<number>;
}

export const HandleEditorContext = createContext<HandleEditor>({});

export function useHandleEditor(): HandleEditor {
  return useContext(HandleEditorContext);
}
