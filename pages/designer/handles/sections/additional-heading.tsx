import { designerClasses } from "#/pages/designer/core/page-markers";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import styles from "./group-heading.module.css";

interface AdditionalHeadingProps {
  readonly isOutput: boolean;
  readonly isOpen: boolean;
  /** For who defines the handles that each node of a block begins with. */
  readonly onToggle?: (() => void) | undefined;
  readonly onAdd?: (() => void) | undefined;
}

/** Heads the handles that nodes add to those of their block. */
export function AdditionalHeading({ isOutput, isOpen, onToggle, onAdd }: AdditionalHeadingProps) {
  const words = useDesignerTexts();
  const what = isOutput ? "Output" : "Input";
  return (
    <HandleRow
      valueOnly
      className={`${styles.heading} ${designerClasses.nodeDragHandle}`}
      expanded={onAdd && isOpen}
      {...(onToggle && { onExpandedChange: onToggle })}
      value={
        onAdd ? words(`blockEditor.defaultAdditional${what}s`) : words(`handleEditor.additional${what}s`)
      }
      {...(onAdd && {
        actions: [
          { title: words(`blockEditor.addDefaultAdditional${what}`), icon: "i-codicon:add", onClick: onAdd },
        ],
      })}
    />
  );
}
