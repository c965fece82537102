import type { ReactNode } from "react";
import { AddRow } from "#/pages/designer/handles/add-row";
import { addAction, removeAction, type RowActionsProps } from "#/pages/designer/kit/row-actions";
import { siblingLevel } from "#/pages/designer/kit/tree-level";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { FirstRows } from "../rows/first-rows";
import type { SettingField } from "./setting-fields";
import { SettingRow } from "./setting-row";
import type { SettingsProps } from "./settings-props";

/** What the row of an entry needs. */
export interface EntryRow extends RowActionsProps {
  readonly level: string;
  readonly isLast: boolean;
}

interface EntryListProps extends SettingsProps {
  /** Stands above the entries. */
  readonly head?: SettingField;
  readonly count: number;
  /** On the button of an entry that adds another one. */
  readonly addLabel: string;
  readonly removeLabel: string;
  /** Adds an entry after another one; after -1, the first. */
  readonly onAdd: (after: number) => void;
  readonly onRemove: (index: number) => void;
  readonly children: (index: number, row: EntryRow) => ReactNode;
}

/** Settings of which an author adds and removes entries, or the way to a first one. */
export function EntryList(props: EntryListProps) {
  const { head, count, addLabel, removeLabel, onAdd, onRemove, widget, level, disabled, children } = props;
  const words = useDesignerTexts();
  const isAlone = count === 0 && disabled;
  const add = (after: number) => addAction(addLabel, !disabled, () => onAdd(after));
  const drawEntry = (_: unknown, index: number) => {
    const isLast = index === count - 1;
    const actions = [add(index), removeAction(removeLabel, !disabled, () => onRemove(index))];
    return children(index, { level: siblingLevel(level, isLast), isLast, actions });
  };
  return (
    <>
      {head && (
        <SettingRow
          field={head}
          widget={widget}
          level={siblingLevel(level, isAlone)}
          isLast={isAlone}
          disabled={disabled}
          actions={count > 0 ? [add(-1)] : undefined}
        />
      )}
      {count === 0 && !disabled && (
        <AddRow level={level} label={words("handleEditor.addItem")} onAdd={() => onAdd(-1)} />
      )}
      <FirstRows items={Array.from({ length: count })} draw={drawEntry} />
    </>
  );
}
