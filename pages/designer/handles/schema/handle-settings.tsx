import type { AnyHandleList } from "#/pages/flow/model/handle-list";
import { widgetKindOf } from "#/pages/flow/model/widget-kind";
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { DesignerLabel } from "#/pages/designer/kit/designer-label";
import { DesignerSelect } from "#/pages/designer/kit/designer-select";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { ToggleSwitch } from "#/pages/designer/kit/toggle-switch";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useValue } from "#/pages/kit/use-value";
import { kindOptions } from "../kind-options";
import type { HandleRowStore } from "../model/handle-row-store";
import { kindRules } from "../model/kind-menu";
import { DescriptionRow } from "../rows/description-row";
import { HandleName } from "../rows/handle-name";
import { SettingsPanel } from "../settings-panel";
import { useCanEditSchema } from "../values/value-editor";

interface HandleSettingsProps {
  readonly list: AnyHandleList;
  readonly row: HandleRowStore;
}

/** All that an author can say of a handle. */
export function HandleSettings({ list, row }: HandleSettingsProps) {
  const { name, source } = row;
  const words = useDesignerTexts();
  const isAuthor = source.role === "author";
  return (
    <SettingsPanel
      title={words(
        source.kindRule === "output"
          ? "outputHandleEditor.configPanelTitle"
          : "inputHandleEditor.configPanelTitle",
      )}
      onClose={() => source.isSettingsOpen$?.set(false)}
      onDelete={isAuthor && source.slotNodeId === undefined ? () => list.deleteHandle(name) : undefined}
    >
      <HandleRow name={words("inputHandleEditor.handleName")} value={<HandleName list={list} row={row} />} />
      <TypeRows row={row} />
      {source.description$ && <DescriptionRow text$={source.description$} readOnly={!isAuthor} />}
    </SettingsPanel>
  );
}

/** What a handle takes. */
function TypeRows({ row }: { readonly row: HandleRowStore }) {
  const { source, context, nullable$, kind$ } = row;
  const words = useDesignerTexts();
  const disabled = !useCanEditSchema(context) || source.slotNodeId !== undefined;
  const kind = widgetKindOf(useValue(context.schema$));
  return (
    <>
      <HandleRow
        name={words("inputHandleEditor.nullable")}
        value={
          <ToggleSwitch
            checked={useValue(nullable$)}
            label={{
              true: words("inputHandleEditor.canPassNull", { null: "null" }),
              false: words("inputHandleEditor.cannotPassNull", { null: "null" }),
            }}
            disabled={disabled}
            onChange={(isAllowed) => row.allowNull(isAllowed)}
          />
        }
      />
      <HandleRow
        name={
          <DesignerLabel title="kind" help={words("schemaEditor.kindTooltip")}>
            {words("schemaEditor.kind")}
          </DesignerLabel>
        }
        value={
          <DesignerInput
            aria-label={words("schemaEditor.kind")}
            placeholder={words("inputHandleEditor.unset")}
            value={useValue(kind$)}
            readOnly={disabled}
            onChange={(text) => kind$.set(text || undefined)}
          />
        }
      />
      <HandleRow
        name={words("inputHandleEditor.presetType")}
        value={
          <DesignerSelect
            aria-label={words("inputHandleEditor.presetType")}
            options={kindOptions(words, kindRules[source.kindRule])}
            value={kind}
            disabled={disabled}
            onChange={(next) => row.widget.setSchemaKind(next)}
          />
        }
      />
    </>
  );
}
