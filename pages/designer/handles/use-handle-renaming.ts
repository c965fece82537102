import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useRenaming } from "#/pages/designer/kit/use-renaming";
import { renamingMessage } from "#/pages/flow/handles/name-refusal";
import type { AnyHandleList } from "#/pages/flow/model/handle-list";

/** What a `DesignerInput` needs to rename a handle of a list. */
export function useHandleRenaming(list: AnyHandleList, name: string) {
  const words = useDesignerTexts();
  return useRenaming({
    name,
    // Read when somebody types: a new name elsewhere is no reason to draw all names anew.
    refuse: (typed) => renamingMessage(words, "handle", typed, name, list.$.allHandleNames.peek()),
    onRename: (typed) => list.renameHandle(name, typed),
  });
}
