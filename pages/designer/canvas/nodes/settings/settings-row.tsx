import type { ComponentProps } from "react";
import { DesignerLabel } from "#/pages/designer/kit/designer-label";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { siblingLevel } from "#/pages/designer/kit/tree-level";

interface SettingsRowProps extends Omit<ComponentProps<typeof HandleRow>, "name"> {
  readonly label: string;
  /** The key that the row edits in the manifest. */
  readonly field?: string;
  readonly help?: string;
  /** Where the row stands in its tree, as `TreeLines` draws it. */
  readonly level?: string;
}

/** One setting below its heading. */
export function SettingsRow({ label, field, help, isLast = false, level = " ", ...row }: SettingsRowProps) {
  const { expanded = false, onExpandedChange } = row;
  return (
    <HandleRow
      {...row}
      isLast={isLast}
      level={siblingLevel(level, isLast)}
      name={
        <DesignerLabel
          {...(field && { title: field })}
          {...(help && { help })}
          {...(onExpandedChange && { onClick: () => onExpandedChange(!expanded) })}
        >
          {label}
        </DesignerLabel>
      }
    />
  );
}
