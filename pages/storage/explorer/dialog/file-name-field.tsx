/*
 * Keeps a text field, a kind selector and the store's selection map in step. Typing sets the name,
 * and an effect then puts one entry for that name into the map. A choice made elsewhere comes back
 * through a subscription and sets both the name and the selector. The circle comes to rest because
 * the entry that the effect writes carries the name that is already held.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { posixPath } from "#/base/posix-path";
import { Field } from "#/pages/kit/fields/field";
import { Select } from "#/pages/kit/fields/select";
import { TextInput } from "#/pages/kit/fields/text-input";
import { isComposing } from "#/pages/kit/is-composing";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { type FileEntry, isFolder } from "../../data/file-entry";
import type { ExplorerStore } from "../explorer-store";
import {
  extensionOf,
  type FileFilter,
  fileFilterLabel,
  filterAfterName,
  matchesExtensions,
  nameAfterFilter,
  savedFileName,
} from "./file-filter";
import styles from "./file-name-field.module.css";

interface FileNameFieldProps {
  readonly store: ExplorerStore;
  readonly filters: readonly FileFilter[];
  readonly firstName: string;
  readonly onChange: ((name: string) => void) | undefined;
  readonly onCommit: (() => void) | undefined;
}

/** Writes the name under which a file is saved. What is written is chosen in the list, be it there yet or not. */
export function FileNameField({ store, filters, firstName, onChange, onCommit }: FileNameFieldProps) {
  const t = useTranslate();
  const [name, setName] = useState(() => chosenFile(store)?.fileName ?? firstName);
  const [position, setPosition] = useState(() => filterAfterName(filters, name, 0));
  const folder = useValue(store.$.currentPath$);
  // A listed entry of exactly this name is used as it is; for any other name the effect below
  // makes up an entry with only a key and a name.
  const existing = useValue(store.$.files$).find(({ fileName }) => fileName === name);

  const takeChosen = useEffectEvent(() => {
    const { fileName } = chosenFile(store) ?? {};
    // An empty map, several entries or a single folder leave the written name alone.
    if (fileName === undefined) return;
    setName(fileName);
    setPosition(filterAfterName(filters, fileName, position));
  });
  // The effect event sees the latest filters and position, so the subscription needs renewing only
  // for another store.
  useEffect(() => store.selectedFileMap.$.subscribe(() => takeChosen()), [store]);

  // A click beside the rows means no other name.
  const isNoneChosen = useValue(store.selectedFileMap.$).size === 0;
  // The body doesn't read isNoneChosen, yet needs it as a dependency: clearing the map turns it
  // true, which runs this again and puts the written name back. An empty name leaves the map
  // empty.
  useEffect(() => {
    const entry = existing ?? { key: posixPath.join(folder, name), fileName: name };
    store.selectedFileMap.replace(name ? [[entry.key, entry]] : []);
  }, [store, folder, name, existing, isNoneChosen]);

  const tell = useEffectEvent((written: string) => onChange?.(written));
  // Runs after the first render too, so the owner also hears the initial name. A new onChange
  // alone causes no call.
  useEffect(() => tell(name), [name]);

  const filter = filters[position];
  // A name without an extension isn't marked, and neither is any name when there are no filters.
  const isOfOtherKind = filter && extensionOf(name) !== "" && !matchesExtensions(name, filter.extensions);
  return (
    <Field
      label={t("storage.file-name")}
      hint={name && t("storage.file-name-preview", { name: savedFileName(name, filter) })}
    >
      <div className={styles.row}>
        <TextInput
          className={isOfOtherKind ? styles.unusual : undefined}
          value={name}
          placeholder={t("storage.file-name-placeholder")}
          spellCheck={false}
          onChange={setName}
          onKeyDown={(event) => {
            // A held Enter commits nothing, nor does one that belongs to an input method's
            // composition.
            if (event.key === "Enter" && !event.repeat && !isComposing(event)) onCommit?.();
          }}
        />
        {filters.length > 0 && (
          <Select
            className={styles.kind}
            aria-label={t("storage.file-filter")}
            value={String(position)}
            options={filters.map((each, index) => ({ value: String(index), label: fileFilterLabel(each) }))}
            onChange={(next) => {
              setPosition(Number(next));
              setName(nameAfterFilter(filters, name, Number(next)));
            }}
          />
        )}
      </div>
    </Field>
  );
}

/** A folder gives its name to no file. */
function chosenFile({ selectedFileMap }: ExplorerStore): FileEntry | undefined {
  // Peeking doesn't subscribe, so whoever needs to follow the choice must do that apart, as the
  // component does.
  const [first, ...others] = selectedFileMap.$.peek().values();
  return first && others.length === 0 && !isFolder(first) ? first : undefined;
}
