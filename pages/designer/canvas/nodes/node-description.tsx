/*
 * Shows the description of a node as a text that can be edited in place, and writes changes back
 * to the cell that it is given.
 */
import clsx from "clsx";
import type { Writable } from "#/base/cell";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { LocalizedTextInput } from "#/pages/designer/kit/localized-text-input";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../designer-context";
import styles from "./node-description.module.css";

interface NodeDescriptionProps {
  readonly text$: Writable<string | undefined>;
  readonly isSelected: boolean;
}

/** Floats below a node and tells what it is for. */
export function NodeDescription({ text$, isSelected }: NodeDescriptionProps) {
  const words = useDesignerTexts();
  const { editable } = useDesigner();
  const text = useValue(text$);
  // Without a text, the field appears only on a selected node that may be edited, where its
  // placeholder invites people to write one. Elsewhere an empty description takes no room. A text
  // that exists is shown in any case, read-only if the canvas is.
  if (!text && !(isSelected && editable)) return null;
  return (
    <LocalizedTextInput
      quiet
      multiline
      commits
      selects="double"
      text$={text$}
      aria-label={words("blockEditor.description")}
      placeholder={words("nodeContent.addDescription")}
      readOnly={!editable}
      className={clsx(styles.description, isSelected && styles.selected, designerClasses.nodeDragHandle)}
    />
  );
}
