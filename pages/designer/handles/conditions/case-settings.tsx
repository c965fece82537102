/*
 * Draws the settings of one condition case: its name and its description. Whether they are open is
 * kept in the case's own `isSettingsOpen$`, which the case's row reads and toggles too, so closing
 * here also releases the gear button there.
 */
import type { ConditionCase, ConditionList } from "#/pages/designer/core/condition-list";
import { DescriptionRow } from "#/pages/designer/handles/rows/description-row";
import { SettingsPanel } from "#/pages/designer/handles/settings-panel";
import { DesignerLabel } from "#/pages/designer/kit/designer-label";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { RowActionsHiddenContext } from "#/pages/designer/kit/row-actions";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { CaseName } from "./case-name";

interface CaseSettingsProps {
  readonly list: ConditionList;
  readonly item: ConditionCase;
}

export function CaseSettings({ list, item }: CaseSettingsProps) {
  const words = useDesignerTexts();
  // Others than the author can still open the panel, but get no delete handler and a read-only
  // description. The name needs no flag, because `CaseName` looks at the role itself.
  const isAuthor = list.role === "author";
  return (
    <SettingsPanel
      title={words("condition.configPanelTitle")}
      onClose={() => item.isSettingsOpen$.set(false)}
      onDelete={isAuthor ? () => list.deleteHandle(item.name) : undefined}
    >
      <RowActionsHiddenContext value>
        <HandleRow
          name={<DesignerLabel>{words("inputHandleEditor.handleName")}</DesignerLabel>}
          value={<CaseName list={list} item={item} />}
        />
        <DescriptionRow text$={item.description$} readOnly={!isAuthor} />
      </RowActionsHiddenContext>
    </SettingsPanel>
  );
}
