/*
 * Draws the rows that describe a handle's type: whether null is allowed, the author's own kind, an
 * optional description, and the settings of the type. The values come from cells, so a change made
 * elsewhere shows up here too. Kind is written straight to its cell, with an empty input stored as
 * undefined, while a change of the null switch is handed to the caller.
 */
import type { Writable } from "#/base/cell";
import { DescriptionRow } from "#/pages/designer/handles/rows/description-row";
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { DesignerLabel } from "#/pages/designer/kit/designer-label";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { NullValue } from "#/pages/designer/kit/null-value";
import { ToggleSwitch } from "#/pages/designer/kit/toggle-switch";
import { siblingLevel } from "#/pages/designer/kit/tree-level";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { SchemaWidgetStore } from "#/pages/flow/handles/schema-widget-store";
import type { WidgetKind } from "#/pages/flow/model/widget-kind";
import { SlotText } from "#/pages/kit/slot-text";
import { useValue } from "#/pages/kit/use-value";
import type { SettingsProps } from "./settings-props";
import { TypeSettings } from "./type-settings";

interface HandleSchemaEditorProps extends Pick<SettingsProps, "source" | "disabled"> {
  readonly schema: SchemaWidgetStore;
  /**
   * Read here but not written: the switch reports through `onAllowNull`, so the caller decides
   * what else changes with it.
   */
  readonly nullable$: Writable<boolean>;
  /** A name of the author's own for the type. */
  readonly kind$: Writable<string | undefined>;
  /**
   * Without this cell the description row is left out.
   */
  readonly description$?: Writable<string | undefined> | undefined;
  /** Which kinds can be chosen. */
  readonly allows: (kind: WidgetKind) => boolean;
  readonly onAllowNull: (isAllowed: boolean) => void;
  /**
   * Governs the description alone, apart from `disabled`. A handle whose type is locked can
   * therefore still have a description that can be edited.
   */
  readonly canDescribe: boolean;
  /** Where the rows stand in their tree, as `TreeLines` draws it. */
  readonly level?: string;
}

/** What a handle takes and what people read of it, without its name. */
export function HandleSchemaEditor(props: HandleSchemaEditorProps) {
  const { schema, nullable$, kind$, description$, allows, disabled, source, level = "" } = props;
  const words = useDesignerTexts();
  const isNullable = useValue(nullable$);
  // Shared by the rows above the type settings. None of them is the last sibling, even when the
  // description is missing, because `TypeSettings` always follows and gets the closing level. A
  // row added after it would have to take over that level.
  const inner = { level: siblingLevel(level, false), isLast: false };
  // Used twice: as the visible name and as the plain text label passed along with it.
  const typeLabel = words("inputHandleEditor.presetType");
  return (
    <>
      <HandleRow
        {...inner}
        name={<DesignerLabel>{words("inputHandleEditor.nullable")}</DesignerLabel>}
        value={
          <ToggleSwitch
            checked={isNullable}
            label={
              <span>
                <SlotText
                  text={words.slotted(
                    isNullable ? "inputHandleEditor.canPassNull" : "inputHandleEditor.cannotPassNull",
                  )}
                  slots={{ null: <NullValue /> }}
                />
              </span>
            }
            disabled={disabled}
            onChange={props.onAllowNull}
          />
        }
      />
      <HandleRow
        {...inner}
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
            disabled={disabled}
            onChange={(text) => kind$.set(text || undefined)}
          />
        }
      />
      {description$ && <DescriptionRow {...inner} text$={description$} readOnly={!props.canDescribe} />}
      <TypeSettings
        widget={schema}
        level={siblingLevel(level, true)}
        name={<DesignerLabel>{typeLabel}</DesignerLabel>}
        label={typeLabel}
        allows={allows}
        disabled={disabled}
        source={source}
      />
    </>
  );
}
