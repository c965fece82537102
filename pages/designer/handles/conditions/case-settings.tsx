import type { Writable } from "#/base/cell";
import type { ConditionCase, ConditionList } from "#/pages/designer/core/condition-list";
import { SettingsPanel } from "#/pages/designer/handles/settings-panel";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { LocalizedTextInput } from "#/pages/designer/kit/localized-text-input";
import { RowActionsHiddenContext } from "#/pages/designer/kit/row-actions";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { CaseName } from "./case-name";

interface CaseSettingsProps {
  readonly list: ConditionList;
  readonly item: ConditionCase;
  readonly width$: Writable<number | undefined>;
}

export function CaseSettings({ list, item, width$ }: CaseSettingsProps) {
  const words = useDesignerTexts();
  const isAuthor = list.role === "author";
  return (
    <SettingsPanel
      title={words("condition.configPanelTitle")}
      width$={width$}
      minWidth={400}
      onClose={() => item.isSettingsOpen$.set(false)}
      onDelete={isAuthor ? () => list.deleteHandle(item.name) : undefined}
    >
      <RowActionsHiddenContext value>
        <HandleRow
          name={words("inputHandleEditor.handleName")}
          value={<CaseName list={list} item={item} />}
        />
        <HandleRow
          resizable
          name={words("schemaEditor.description")}
          value={
            <LocalizedTextInput
              multiline
              commits
              aria-label={words("schemaEditor.description")}
              placeholder={words("inputHandleEditor.unset")}
              text$={item.description$}
              readOnly={!isAuthor}
            />
          }
        />
      </RowActionsHiddenContext>
    </SettingsPanel>
  );
}
