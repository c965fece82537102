import type { Writable } from "#/base/cell";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { LocalizedTextInput } from "#/pages/designer/kit/localized-text-input";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";

interface DescriptionRowProps {
  readonly text$: Writable<string | undefined>;
  readonly readOnly: boolean;
}

/** What people read of a handle or case, as its author sets it. */
export function DescriptionRow({ text$, readOnly }: DescriptionRowProps) {
  const words = useDesignerTexts();
  return (
    <HandleRow
      resizable
      name={words("schemaEditor.description")}
      value={
        <LocalizedTextInput
          multiline
          commits
          aria-label={words("schemaEditor.description")}
          placeholder={words("inputHandleEditor.unset")}
          text$={text$}
          readOnly={readOnly}
        />
      }
    />
  );
}
