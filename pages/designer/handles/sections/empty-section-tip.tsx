import { designerAttributes } from "#/pages/designer/core/page-markers";
import { DesignerButton } from "#/pages/designer/kit/designer-button";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";

interface EmptySectionTipProps {
  /** Nothing can be dropped here. */
  readonly isShort?: boolean;
  readonly onClick: () => void;
}

/** Stands in a section without handles: a connection can be dropped on it, and a click adds a first one. */
export function EmptySectionTip({ isShort = false, onClick }: EmptySectionTipProps) {
  const words = useDesignerTexts();
  return (
    <div {...{ [designerAttributes.dropOrClick]: "true" }}>
      <DesignerButton variant="outline" onClick={onClick}>
        {!isShort && (
          <>
            <i className="i-carbon:radio-button-checked" aria-hidden /> {words("handleEditor.dropOr")}{" "}
          </>
        )}
        <i className="i-codicon:add" aria-hidden /> {words("handleEditor.click")}
      </DesignerButton>
    </div>
  );
}
