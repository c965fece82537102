/*
 * Draws a list of settings as sibling rows, one SettingRow for each field, all on the same widget.
 */
import { siblingLevel } from "#/pages/designer/kit/tree-level";
import type { SettingField } from "./setting-fields";
import { SettingRow } from "./setting-row";
import type { SettingsProps } from "./settings-props";

interface SettingRowsProps extends SettingsProps {
  readonly fields: readonly SettingField[];
  /** Other rows stand below. */
  readonly isFollowed?: boolean;
}

export function SettingRows({ fields, isFollowed = false, level, ...row }: SettingRowsProps) {
  return fields.map((field, index) => {
    // With three fields, index 2 is the last, but with `isFollowed` none is, since the caller
    // draws more rows below.
    const isLast = !isFollowed && index === fields.length - 1;
    return (
      <SettingRow
        key={field.name}
        field={field}
        level={siblingLevel(level, isLast)}
        isLast={isLast}
        {...row}
      />
    );
  });
}
