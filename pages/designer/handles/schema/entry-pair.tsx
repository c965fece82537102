/*
 * Draws one entry of a list as two rows, a labelled input in each, where the first row has the
 * number and the actions.
 */
import { DesignerInput, type DesignerInputProps } from "#/pages/designer/kit/designer-input";
import { DesignerLabel } from "#/pages/designer/kit/designer-label";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { siblingLevel } from "#/pages/designer/kit/tree-level";
import type { EntryRow } from "./entry-list";

interface EntryPairProps extends EntryRow {
  readonly index: number;
  readonly disabled: boolean;
  /** The two texts of the entry, each with what it is. */
  readonly texts: readonly [EntryText, EntryText];
}

interface EntryText extends DesignerInputProps {
  readonly name: string;
}

/** An entry that consists of two texts, with its number. */
export function EntryPair({ index, disabled, texts, level, isLast, actions }: EntryPairProps) {
  // The number shown starts at 1: for index 0 and the name "Value" the label reads "1. Value" and
  // the input is called "Value 1". `name` is taken out so that it isn't passed to the input; the
  // other properties are spread last and win over `disabled`.
  const [first, second] = texts.map(({ name, ...input }, place) => ({
    name: <DesignerLabel>{place === 0 ? `${index + 1}. ${name}` : name}</DesignerLabel>,
    value: <DesignerInput aria-label={`${name} ${index + 1}`} disabled={disabled} {...input} />,
  }));
  // The first row is never the last of its siblings, as the second one follows it. Only the second
  // takes over the entry's own level and `isLast`.
  return (
    <>
      <HandleRow level={siblingLevel(level, false)} isLast={false} actions={actions} {...first} />
      <HandleRow level={level} isLast={isLast} {...second} />
    </>
  );
}
