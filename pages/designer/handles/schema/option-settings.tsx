/*
 * Edits the options a user can choose from, each a value with a label. `EntryList` handles adding
 * and removing, `EntryPair` the two inputs. Edits and removals write a new array to `options$`,
 * while adding is left to the widget.
 */
import { valueText } from "#/pages/designer/handles/values/value-text";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { readNumber } from "#/pages/flow/handles/number-input";
import type { SchemaOption } from "#/pages/flow/model/schema-options";
import { useValue } from "#/pages/kit/use-value";
import { EntryList } from "./entry-list";
import { EntryPair } from "./entry-pair";
import type { SettingsProps } from "./settings-props";

/** Between which values the user chooses, and what they are called. */
export function OptionSettings(props: SettingsProps) {
  const { widget, disabled } = props;
  const { options$ } = widget;
  const words = useDesignerTexts();
  const options = useValue(options$);
  const placeholder = words("inputHandleEditor.unset");
  // Copies the array with one option replaced, so the other part of that option is kept: a new
  // label leaves the value alone.
  const change = (index: number, part: Partial<SchemaOption>) =>
    options$.set(options.with(index, { ...options[index]!, ...part }));
  // One number among the values is enough. With the options 1 and 2, typing "3" stores the number
  // 3, and a text that can't be read as a number stays text. With "a" and "b", typing "3" stores
  // the text "3".
  const hasNumbers = options.some(({ value }) => typeof value === "number");
  // Among numbers, what reads as one is meant as one.
  const readValue = (text: string) => (hasNumbers ? (readNumber(text) ?? text) : text);
  return (
    <EntryList
      {...props}
      count={options.length}
      addLabel={words("inputHandleEditor.addField")}
      removeLabel={words("delete")}
      onAdd={(after) => widget.addOption(after)}
      onRemove={(index) => options$.set(options.toSpliced(index, 1))}
    >
      {(index, row) => (
        <EntryPair
          key={index}
          index={index}
          disabled={disabled}
          texts={[
            {
              name: words("schemaEditor.value"),
              placeholder,
              value: valueText(options[index]!.value),
              onChange: (text) => change(index, { value: readValue(text) }),
            },
            {
              name: words("schemaEditor.label"),
              placeholder,
              value: options[index]!.label,
              onChange: (label) => change(index, { label }),
            },
          ]}
          {...row}
        />
      )}
    </EntryList>
  );
}
