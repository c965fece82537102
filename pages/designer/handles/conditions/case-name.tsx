/*
 * Draws the name of a condition case as an input that only the list's author can edit. The
 * renaming hook supplies the props for editing, and the props written after them win where both
 * set the same one.
 */
import type { ConditionCase, ConditionList } from "#/pages/designer/core/condition-list";
import { useHandleRenaming } from "#/pages/designer/handles/use-handle-renaming";
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useValue } from "#/pages/kit/use-value";

interface CaseNameProps {
  readonly list: ConditionList;
  readonly item: ConditionCase;
  readonly quiet?: boolean;
}

export function CaseName({ list, item, quiet = false }: CaseNameProps) {
  const { name, test, displayDescription$ } = item;
  const words = useDesignerTexts();
  const description = useValue(displayDescription$);
  const renaming = useHandleRenaming(list, name);
  // A tested case named `a` reads as the words for `condition.label`, then ": a"; its description
  // follows on a second line of the tooltip.
  const title = `${words(test ? "condition.label" : "condition.default")}: ${name}`;
  return (
    <DesignerInput
      {...renaming}
      quiet={quiet}
      selects="click"
      aria-label={title}
      title={description ? `${title}\n${description}` : title}
      readOnly={list.role !== "author"}
    />
  );
}
