/*
 * Shows the filters of a dialog as a select field. The caller holds the chosen position; here it
 * only turns into a string for the select and back into a number when the user chooses.
 */
import { Field } from "#/pages/kit/fields/field";
import { Select } from "#/pages/kit/fields/select";
import { useTranslate } from "#/pages/kit/use-translate";
import { type FileFilter, fileFilterLabel } from "./file-filter";

interface FileFilterSelectProps {
  readonly filters: readonly FileFilter[];
  /** The position of the chosen one. */
  readonly chosen: number;
  readonly onChoose: (position: number) => void;
}

/** Chooses which kind of files a dialog offers. */
export function FileFilterSelect({ filters, chosen, onChoose }: FileFilterSelectProps) {
  const t = useTranslate();
  return (
    <Field label={t("storage.file-filter")}>
      <Select
        value={String(chosen)}
        options={filters.map((filter, index) => {
          // The position serves as value, so filters with equal names stay distinct. The label
          // gets the whole list because a first filter that sums up the others is shortened.
          return { value: String(index), label: fileFilterLabel(filter, filters) };
        })}
        onChange={(position) => onChoose(Number(position))}
      />
    </Field>
  );
}
