/*
 * Draws the title row above a list of handles, with titles for the key, the type, the value and
 * whether null is allowed. The value title is there only where the handles hold values.
 */
import { designerClasses } from "#/pages/designer/core/page-markers";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { GripSpace } from "../rows/drag-grip";
import rowStyles from "../rows/handle-list-row.module.css";
import styles from "./column-titles.module.css";

interface ColumnTitlesProps {
  readonly holdsValues: boolean;
  /** The rows can be moved. */
  readonly hasGrips: boolean;
}

/** What stands in the columns of the rows below. */
export function ColumnTitles({ holdsValues, hasGrips }: ColumnTitlesProps) {
  // The type title uses the `type` class from the stylesheet of the handle rows, so a change to
  // that class reaches this title too.
  const words = useDesignerTexts();
  return (
    <HandleRow
      className={`${styles.titles} ${designerClasses.nodeDragHandle}`}
      prefix={hasGrips && <GripSpace />}
      name={words("inputHandleEditor.handleKeyTitle")}
      value={
        <>
          <span className={rowStyles.type}>{words("inputHandleEditor.handleTypeTitle")}</span>
          {holdsValues && words("inputHandleEditor.handleValueTitle")}
        </>
      }
      suffix={words("inputHandleEditor.nullable")}
    />
  );
}
