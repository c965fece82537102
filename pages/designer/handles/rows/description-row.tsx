/*
 * Shows the description of a handle or case on a button, and opens a second row below with a
 * multiline input for it. The label, the button and the row's own expansion all work on one local
 * open state, which is gone once the component unmounts. Both rows share the cell `text$`: the
 * first only displays it, and the input is handed the cell itself for editing.
 */
import { useState } from "react";
import type { Writable } from "#/base/cell";
import { DesignerButton } from "#/pages/designer/kit/designer-button";
import { DesignerLabel } from "#/pages/designer/kit/designer-label";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { LocalizedTextInput } from "#/pages/designer/kit/localized-text-input";
import { siblingLevel } from "#/pages/designer/kit/tree-level";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useDisplayedText } from "#/pages/designer/kit/use-displayed-text";

interface DescriptionRowProps {
  readonly text$: Writable<string | undefined>;
  /**
   * Goes to the input alone: the row still opens, so that a long text can be read in full.
   */
  readonly readOnly: boolean;
  /**
   * Place in the tree. The input's row gets the level made from this with one more space, which
   * puts it below its sibling.
   */
  readonly level?: string;
  readonly isLast?: boolean;
}

/** What people read of a handle or case. Its author writes it in a row below. */
export function DescriptionRow({ text$, readOnly, level = "", isLast = true }: DescriptionRowProps) {
  const words = useDesignerTexts();
  const [isOpen, setOpen] = useState(false);
  const text = useDisplayedText(text$);
  const label = words("schemaEditor.description");
  // An empty text counts as unset too, hence `||` and not `??`. The button's title gets the bare
  // text, without this placeholder.
  const shown = text || words("inputHandleEditor.unset");
  return (
    <>
      <HandleRow
        level={siblingLevel(level, isLast)}
        isLast={isLast}
        expanded={isOpen}
        onExpandedChange={setOpen}
        name={
          <DesignerLabel title="description" onClick={() => setOpen(!isOpen)}>
            {label}
          </DesignerLabel>
        }
        value={
          <DesignerButton
            variant="outline"
            aria-label={`${label}: ${shown}`}
            aria-expanded={isOpen}
            title={text}
            onClick={() => setOpen(!isOpen)}
          >
            {shown}
          </DesignerButton>
        }
      />
      {isOpen && (
        <HandleRow
          valueOnly
          resizable
          level={`${siblingLevel(level, isLast)} `}
          value={
            <LocalizedTextInput
              multiline
              commits
              autoFocus
              aria-label={label}
              placeholder={words("inputHandleEditor.unset")}
              text$={text$}
              readOnly={readOnly}
            />
          }
        />
      )}
    </>
  );
}
