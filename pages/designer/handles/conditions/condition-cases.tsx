/*
 * Lists the cases of a condition node without the card and titles of a section, and offers an
 * author a button for the first case when there is none.
 */
import type { ConditionList } from "#/pages/designer/core/condition-list";
import { DesignerButton } from "#/pages/designer/kit/designer-button";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useValue } from "#/pages/kit/use-value";
import { ConditionCaseRow } from "./condition-case-row";

interface ConditionCasesProps {
  readonly list: ConditionList;
}

/** All cases of a condition node, or the way to a first one. */
export function ConditionCases({ list }: ConditionCasesProps) {
  const words = useDesignerTexts();
  // The handles can hold plain strings beside the cases; these have no row and don't count as
  // cases.
  const cases = useValue(list.$.handles).filter((entry) => typeof entry !== "string");
  if (cases.length > 0) {
    return cases.map((item) => <ConditionCaseRow key={item.name} list={list} item={item} />);
  }
  // Only an author can add, so others see nothing at all.
  if (list.role !== "author") return null;
  return (
    <HandleRow
      valueOnly
      value={
        <DesignerButton onClick={() => list.addNewHandle()}>{words("condition.addCondition")}</DesignerButton>
      }
    />
  );
}
