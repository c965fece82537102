/*
 * Draws the type of a schema position and, when its row is expanded, the settings of that type
 * below it. The parts call each other: TypeSettings draws the row, KindSettings picks the settings
 * for the kind, and the settings of arrays, objects and choices draw a TypeSettings again for each
 * position inside them. So a nested schema unfolds to any depth, with `level` one space longer at
 * each step down. The kind and the expanded state live in the widget store of each position, not
 * in the components.
 */
import type { ReactNode } from "react";
import { FieldName } from "#/pages/designer/handles/field-name";
import { kindOptions } from "#/pages/designer/handles/kind-options";
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { DesignerLabel } from "#/pages/designer/kit/designer-label";
import { DesignerSelect } from "#/pages/designer/kit/designer-select";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { kindRules } from "#/pages/flow/handles/kind-menu";
import { factsOf, type WidgetKind } from "#/pages/flow/model/widget-kind";
import { useValue } from "#/pages/kit/use-value";
import { EntryList, type EntryRow } from "./entry-list";
import { FileSettings } from "./file-settings";
import { OptionSettings } from "./option-settings";
import { settingFields } from "./setting-fields";
import { SettingRows } from "./setting-rows";
import type { SettingsProps } from "./settings-props";
import { hasVariableSettings, VariableSettings } from "./variable-settings";

interface TypeSettingsProps extends SettingsProps, Omit<Partial<EntryRow>, "level"> {
  readonly name: ReactNode;
  /** What the type is of, for screen readers. */
  readonly label: string;
  /** Which kinds can be chosen. */
  readonly allows: (kind: WidgetKind) => boolean;
}

/** The type of one position in a schema, and below it what an author can set of that. */
export function TypeSettings({ name, label, allows, isLast, actions, ...settings }: TypeSettingsProps) {
  // `name`, `label`, `allows`, `isLast` and `actions` belong to this row alone. They are split off
  // so that spreading `settings` below doesn't pass them on to the nested rows.
  const { widget, level, disabled, source } = settings;
  const words = useDesignerTexts();
  const kind = useValue(widget.widgetType$);
  const isExpanded = useValue(widget.expanded$);
  // For a variable, the kind alone doesn't tell whether there is something to set; that depends on
  // which cells `source` offers.
  const hasSettings = kind === "variable" ? hasVariableSettings(source) : factsOf(kind).settingRows;
  // `undefined`, unlike `false`, means that there is nothing to expand. It also keeps KindSettings
  // from being drawn for a kind without settings when `expanded$` holds `true`.
  const expanded = hasSettings ? isExpanded : undefined;
  return (
    <>
      <HandleRow
        level={level}
        isLast={isLast}
        expanded={expanded}
        onExpandedChange={(isOpen) => widget.expanded$.set(isOpen)}
        name={name}
        value={
          <DesignerSelect
            aria-label={label}
            // The kind that is set shows by its name, even where it can't be chosen.
            options={kindOptions(words, (each) => each === kind || allows(each))}
            value={kind}
            disabled={disabled}
            onChange={(next) => widget.setKind(next)}
          />
        }
        actions={actions}
      />
      {expanded && <KindSettings {...settings} kind={kind} level={`${level} `} />}
    </>
  );
}

/**
 * Must offer rows for the same kinds that `hasSettings` lets expand, or a row would open onto
 * nothing.
 */
function KindSettings({ kind, ...props }: SettingsProps & { readonly kind: WidgetKind }) {
  switch (kind) {
    case "variable":
      return <VariableSettings {...props} />;
    case "file":
    case "save":
      return <FileSettings {...props} />;
    case "select":
    case "multiSelect":
      return <OptionSettings {...props} />;
    case "array":
      return <ItemSettings {...props} />;
    case "object":
      return <FieldSettings {...props} />;
    case "anyOf":
      return <ChoiceSettings {...props} />;
    default:
      // Kinds without a component of their own need only an entry in `settingFields`; a kind that
      // has none there draws no rows.
      return <SettingRows fields={settingFields[kind] ?? []} {...props} />;
  }
}

/** How long a list can be, and what its items are. */
function ItemSettings(props: SettingsProps) {
  // Below, `props` is spread before `widget`, so that the store of the items replaces that of the
  // array. Both parts stand at the same level, and `isFollowed` keeps the last field row from
  // being drawn as the end, since the item type comes after it.
  const words = useDesignerTexts();
  const label = words("inputHandleEditor.widget.array.itemType");
  return (
    <>
      <SettingRows {...props} fields={settingFields.array!} isFollowed />
      <TypeSettings
        {...props}
        widget={props.widget.items}
        name={<DesignerLabel title="items.type">{label}</DesignerLabel>}
        label={label}
        allows={kindRules.part}
      />
    </>
  );
}

/** The fields of an object. */
function FieldSettings(props: SettingsProps) {
  const { widget, disabled } = props;
  const words = useDesignerTexts();
  // Fields are added, removed and renamed by name, while EntryList counts by index, so this list
  // translates between the two. If `after` points at no field, `addField` gets `undefined`.
  const fields = useValue(widget.fields$);
  return (
    <EntryList
      {...props}
      head={settingFields.object![0]}
      count={fields.length}
      addLabel={words("inputHandleEditor.addField")}
      removeLabel={words("inputHandleEditor.deleteField")}
      onAdd={(after) => widget.addField(fields[after]?.name)}
      onRemove={(index) => widget.removeField(fields[index]!.name)}
    >
      {(index, row) => {
        // The store of the field is called `field` here because `widget` is still needed for the
        // object itself, which does the renaming. As the name is also the key, a renamed field
        // mounts as a new row.
        const { name, widget: field } = fields[index]!;
        return (
          <TypeSettings
            key={name}
            {...row}
            widget={field}
            disabled={disabled}
            name={
              <FieldName
                name={name}
                readNames={() => fields.map((each) => each.name)}
                readOnly={disabled}
                onRename={(next) => widget.renameField(name, next)}
              />
            }
            label={`${words("inputHandleEditor.handleTypeTitle")}: ${name}`}
            allows={kindRules.part}
          />
        );
      }}
    </EntryList>
  );
}

/** Between which types a node chooses. */
function ChoiceSettings(props: SettingsProps) {
  const { widget, disabled } = props;
  const { options$ } = widget;
  const words = useDesignerTexts();
  // Options and their type stores are matched by index, so `types$` needs an entry for each
  // option. Edits set a new array instead of changing this one: removing index 1 of a, b, c sets
  // a, c.
  const options = useValue(options$);
  const types = useValue(widget.types$);
  return (
    <EntryList
      {...props}
      count={options.length}
      addLabel={words("handleEditor.addItem")}
      removeLabel={words("delete")}
      onAdd={(after) => widget.addOption(after)}
      onRemove={(index) => options$.set(options.toSpliced(index, 1))}
    >
      {(index, row) => {
        // Titles count from 1, so index 0 is shown as 1. The key stays the bare index, which keeps
        // the input mounted while its label changes; when the first option is removed, the second
        // takes over its row.
        const title = words("inputHandleEditor.widget.conditions.title", { index: index + 1 });
        return (
          <TypeSettings
            key={index}
            {...row}
            widget={types[index]!}
            disabled={disabled}
            name={
              <DesignerInput
                quiet
                aria-label={title}
                placeholder={title}
                value={options[index]!.label}
                disabled={disabled}
                onCommit={(label) => options$.set(options.with(index, { ...options[index]!, label }))}
              />
            }
            label={`${words("inputHandleEditor.handleTypeTitle")} ${index + 1}`}
            allows={kindRules.option}
          />
        );
      }}
    </EntryList>
  );
}
