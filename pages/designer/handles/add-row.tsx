import { DesignerButton } from "#/pages/designer/kit/designer-button";
import { HandleRow } from "#/pages/designer/kit/handle-row";

interface AddRowProps {
  readonly level: string;
  readonly label: string;
  /** Without it, nothing can be added. */
  readonly onAdd: (() => void) | undefined;
  /** Adds a button that takes the empty list away. */
  readonly onClear?: (() => void) | undefined;
}

/** Stands where a first entry will be. */
export function AddRow({ level, label, onAdd, onClear }: AddRowProps) {
  return (
    <HandleRow
      valueOnly
      level={level}
      value={
        <DesignerButton
          variant="outline"
          prefix={<i className="i-tabler:square-rounded-plus" aria-hidden />}
          disabled={!onAdd}
          onClick={onAdd}
          onClear={onClear}
        >
          {label}
        </DesignerButton>
      }
    />
  );
}
