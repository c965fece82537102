/*
 * Shows the name of a handle in an input that is read-only unless the handle's role is "author".
 * The renaming itself is left to `useHandleRenaming`, whose props complete the input.
 */
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { HandleRowStore } from "#/pages/flow/handles/handle-row-store";
import { absent$ } from "#/pages/flow/handles/handle-source";
import type { AnyHandleList } from "#/pages/flow/model/handle-list";
import { useValue } from "#/pages/kit/use-value";
import { useHandleRenaming } from "../use-handle-renaming";

interface HandleNameProps {
  readonly list: AnyHandleList;
  readonly row: HandleRowStore;
  readonly quiet?: boolean;
}

/** The name of a handle, which its author can change. */
export function HandleName({ list, row, quiet = false }: HandleNameProps) {
  const { name, source } = row;
  const words = useDesignerTexts();
  // `absent$` steps in where the source has no description, as a hook must run in every render.
  const description = useValue(source.displayDescription$ ?? absent$);
  // Spread last into the input, so these props win over any of the same name before them.
  const renaming = useHandleRenaming(list, name);
  return (
    <DesignerInput
      quiet={quiet}
      aria-label={words("inputHandleEditor.handleName")}
      selects="click"
      title={description ? `${name}\n${description}` : name}
      readOnly={source.role !== "author"}
      {...renaming}
    />
  );
}
