/*
 * Shows the rows by which a block allows, restricts or forbids handles that a node adds. One cell
 * holds the choice: true allows them, an object restricts them to that pattern, and anything falsy
 * forbids them. Choosing an option writes that cell, and only an object brings up the pattern
 * editor below the row. The editor splits the same cell into one writable cell per field, so each
 * edit goes back as a whole definition.
 */
import { useMemo, useState } from "react";
import { deriveWritable, type Writable } from "#/base/cell";
import { equalData } from "#/base/equality";
import { HandleSchemaEditor } from "#/pages/designer/handles/schema/handle-schema-editor";
import { DesignerSelect } from "#/pages/designer/kit/designer-select";
import { TranslationsContext } from "#/pages/designer/kit/translation-editing";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { kindRules } from "#/pages/flow/handles/kind-menu";
import { SchemaWidgetStore } from "#/pages/flow/handles/schema-widget-store";
import type { OutputHandleDef } from "#/pages/flow/model/handle-definition";
import { useValue } from "#/pages/kit/use-value";
import { SettingsRow } from "./settings-row";

/** Whether nodes may add handles of their own. A definition is the pattern that these follow. */
type AdditionalSetting = Writable<boolean | OutputHandleDef | undefined>;

interface AdditionalHandlesRowsProps {
  readonly side: "Inputs" | "Outputs";
  readonly setting$: AdditionalSetting;
  readonly editable: boolean;
  readonly isLast: boolean;
}

/**
 * Where a restriction begins: texts only. The object is shared by all blocks, which works because
 * edits set a changed copy and leave this one as it is.
 */
const pattern: OutputHandleDef = { handle: "[internal]", json_schema: { type: "string" } };

/** Lets each node of a block take or give more than the block itself. */
export function AdditionalHandlesRows({ side, setting$, editable, isLast }: AdditionalHandlesRowsProps) {
  const words = useDesignerTexts();
  const setting = useValue(setting$);
  const [isOpen, setOpen] = useState(true);
  // PatternEditor relies on this check. The cell is cast to one that holds a definition, which is
  // true only while the setting is an object.
  const isRestricted = typeof setting === "object";
  const choices = { allow: true, restrict: pattern, disallow: undefined } as const;
  const options = (["allow", "restrict", "disallow"] as const).map((value) => ({
    value,
    label: words(`blockEditor.additional${side}Help.${value}`),
  }));
  const label = words(`blockEditor.additional${side}`);
  return (
    <>
      <SettingsRow
        label={label}
        field={`additional_${side.toLowerCase()}`}
        isLast={isLast}
        {...(isRestricted && { expanded: isOpen, onExpandedChange: setOpen })}
        value={
          <DesignerSelect
            aria-label={label}
            options={options}
            value={isRestricted ? "restrict" : setting ? "allow" : "disallow"}
            disabled={!editable}
            onChange={(choice) => {
              // The former pattern isn't kept. Going from restrict to allow and back to restrict
              // sets true and then the starting pattern, whatever had been edited before.
              setting$.set(choices[choice]);
              setOpen(true);
            }}
          />
        }
      />
      {isRestricted && isOpen && (
        <PatternEditor
          pattern$={setting$ as Writable<OutputHandleDef>}
          level={isLast ? "  " : "| "}
          editable={editable}
        />
      )}
    </>
  );
}

interface PatternEditorProps {
  readonly pattern$: Writable<OutputHandleDef>;
  readonly level: string;
  readonly editable: boolean;
}

function PatternEditor({ pattern$, level, editable }: PatternEditorProps) {
  // Built once for each cell, so that the schema store and the derived cells outlast the renders
  // that their own edits cause.
  const fields = useMemo(() => {
    // Reads and writes a single key of the definition. A write peeks at the definition as it is at
    // that moment, so the other keys keep their latest values: setting description to "x" on {
    // handle, json_schema } gives { handle, json_schema, description: "x" }. Values are compared
    // by content, so a new definition with an equal schema doesn't count as a change of the
    // schema.
    const field = <Key extends keyof OutputHandleDef>(key: Key): Writable<OutputHandleDef[Key]> =>
      deriveWritable(
        () => pattern$.value[key],
        (value) => pattern$.set({ ...pattern$.peek(), [key]: value }),
        equalData,
      );
    // The switch needs a plain boolean, so a missing nullable reads as false. Turning it off
    // writes false and doesn't remove the key.
    const nullable$ = field("nullable");
    return {
      schema: SchemaWidgetStore.ofWhole(field("json_schema")),
      kind$: field("kind"),
      description$: field("description"),
      nullable$: deriveWritable(
        () => nullable$.value === true,
        (isAllowed) => nullable$.set(isAllowed),
      ),
    };
  }, [pattern$]);
  return (
    // A text that only a pattern refers to would count as unused elsewhere, and go.
    <TranslationsContext value={undefined}>
      <HandleSchemaEditor
        {...fields}
        level={level}
        allows={kindRules.restriction}
        onAllowNull={(isAllowed) => fields.nullable$.set(isAllowed)}
        canDescribe={editable}
        disabled={!editable}
      />
    </TranslationsContext>
  );
}
