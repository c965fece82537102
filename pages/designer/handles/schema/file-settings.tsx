/*
 * Edits the list of file filters, each with a name and its extensions, below the first setting of
 * the file kind. `EntryList` decides where entries are added and removed, and `EntryPair` draws
 * their two texts. Changes write a new array to `filters$`, which renders the rows again.
 */
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { splitExtensions } from "#/pages/flow/model/file-filter";
import type { FileFilter } from "#/pages/flow/model/ui-options";
import { useValue } from "#/pages/kit/use-value";
import { EntryList } from "./entry-list";
import { EntryPair } from "./entry-pair";
import { settingFields } from "./setting-fields";
import type { SettingsProps } from "./settings-props";

/** Which types of files the user is offered. */
export function FileSettings(props: SettingsProps) {
  const { widget, disabled } = props;
  const { filters$ } = widget;
  const words = useDesignerTexts();
  const filters = useValue(filters$);
  // Replaces one filter by a copy with the changed part and leaves the current array as it is.
  // `with` throws for an index outside the array, so the index has to come from a drawn entry.
  // Adding after -1 inserts at 0, thus at the front.
  const change = (index: number, part: Partial<FileFilter>) =>
    filters$.set(filters.with(index, { ...filters[index]!, ...part }));
  return (
    <EntryList
      {...props}
      head={settingFields.file![0]}
      count={filters.length}
      addLabel={words("handleEditor.addItem")}
      removeLabel={words("delete")}
      onAdd={(after) => filters$.set(filters.toSpliced(after + 1, 0, { name: "", extensions: [] }))}
      onRemove={(index) => filters$.set(filters.toSpliced(index, 1))}
    >
      {(index, row) => (
        <EntryPair
          key={index}
          index={index}
          disabled={disabled}
          texts={[
            {
              name: words("schemaEditor.name"),
              placeholder: words("schemaEditor.namePlaceholder"),
              value: filters[index]!.name,
              onChange: (name) => change(index, { name }),
            },
            {
              name: words("schemaEditor.extensions"),
              placeholder: words("schemaEditor.extensionsPlaceholder"),
              restoring: true,
              value: filters[index]!.extensions.join(", "),
              // The text is split on commit, not while typing. The input shows the joined list, so
              // splitting at each key would put a rewritten text in place of a half-typed one.
              onCommit: (text) => change(index, { extensions: splitExtensions(text) }),
            },
          ]}
          {...row}
        />
      )}
    </EntryList>
  );
}
