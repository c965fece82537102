/*
 * Draws the name of an object's field as an input, and has a new name checked against the names
 * around it before it is handed to `onRename`.
 */
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useRenaming } from "#/pages/designer/kit/use-renaming";
import { renamingMessage } from "#/pages/flow/handles/name-refusal";

interface FieldNameProps {
  readonly name: string;
  readonly readNames: () => readonly string[];
  readonly readOnly: boolean;
  readonly onRename: (name: string) => void;
}

/** The name of one field of an object. */
export function FieldName({ name, readNames, readOnly, onRename }: FieldNameProps) {
  const words = useDesignerTexts();
  const renaming = useRenaming({
    name,
    // The names are read at each check, not when drawing, so a field added since then counts too.
    refuse: (text) => renamingMessage(words, "field", text, name, readNames()),
    onRename,
  });
  return (
    <DesignerInput
      quiet
      aria-label={words("inputHandleEditor.handleKeyTitle")}
      selects="click"
      title={name}
      readOnly={readOnly}
      {...renaming}
    />
  );
}
