import { useHandleEditor } from "#/pages/designer/handles/handle-editor-context";
import { dialogFilters } from "#/pages/flow/handles/path-dialog";
import { useIsShown } from "#/pages/kit/use-is-shown";
import type { ValueEditorProps } from "./value-editor";

const types = { file: "file", save: "save", dir: "directory" } as const;

/** Lets the user choose a file or folder for a position. Answers nothing where none can be chosen, or for another kind. */
export function usePathDialog({ store, kind, schema }: ValueEditorProps) {
  const { choosePath } = useHandleEditor();
  const isShown = useIsShown();
  if (!choosePath || !isPathKind(kind)) return undefined;
  return async (currentPath = ""): Promise<void> => {
    try {
      const path = await choosePath({
        type: types[kind],
        currentPath: currentPath || undefined,
        filters: dialogFilters(schema),
      });
      if (path !== undefined && isShown()) store.value$!.set(path);
    } catch (error) {
      console.warn("[handles] no path could be chosen", error);
    }
  };
}

function isPathKind(kind: string): kind is keyof typeof types {
  return Object.hasOwn(types, kind);
}
