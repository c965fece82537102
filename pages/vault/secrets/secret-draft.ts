/*
 * Holds the model behind the secret form: it turns a stored secret or a type's template into an
 * editable draft, judges that draft and turns it into the input for the vault. Rows carry ids of
 * their own, by which faults are assigned. Judging and saving both go through storedValue, so what
 * is checked is exactly what is sent.
 */
import type { SecretInput } from "#/contracts/vault";
import type { Secret, SecretType } from "#/pages/client/records/vault";
import type { PageTranslate } from "#/texts/page-texts";
import { itemNameFault, type NameOptions, secretKeyFault } from "../vault-name";
import { secretTemplates } from "./secret-types";

interface SecretRow {
  /** Tells the rows of one form apart. */
  readonly id: number;
  readonly key: string;
  readonly value: string;
}

/** A secret while somebody writes it. */
export interface SecretDraft {
  readonly name: string;
  readonly type: string;
  readonly rows: readonly SecretRow[];
}

/**
 * Both limits are inclusive: 5000 characters and 200 rows pass, 5001 and 201 don't.
 */
const maxValueLength = 5000;
const maxRows = 200;

/**
 * Shared by all drafts and only ever counted up, so no two rows made while the page is loaded have
 * the same id.
 */
let lastRow = 0;
export const createRow = (key = "", value = ""): SecretRow => ({ id: ++lastRow, key, value });

export const draftOfType = (type: SecretType = "Custom", name = ""): SecretDraft =>
  draftOf({ ...secretTemplates[type], name });

export function draftOf({ name, type, value = [] }: Secret): SecretDraft {
  return { name, type, rows: value.map((pair) => createRow(pair.key, pair.value)) };
}

export function toSecretInput({ name, type, rows }: SecretDraft): SecretInput {
  const value = rows.map((row) => ({ key: row.key, value: storedValue(row) }));
  return { name, type, value, updatedAt: Date.now() };
}

/** Who ends a key with Enter, or copies it with its line break, sees dots and not that it is wrong. */
function storedValue({ value }: SecretRow): string {
  // The lookbehind lets a match start only at the beginning of a run of breaks; without it, a long
  // run would be scanned again from each of its places. What is left decides: "key\n" becomes
  // "key", but "a\nb\n" still has a break inside and is kept whole, with its ending.
  const line = value.replace(/(?<![\r\n])[\r\n]+$/, "");
  return /[\r\n]/.test(line) ? value : line;
}

export interface SecretFaults {
  readonly name: string | undefined;
  /** By the rows' ids. */
  readonly keys: ReadonlyMap<number, string>;
  readonly values: ReadonlyMap<number, string>;
  /** Of the rows as a whole. */
  readonly rows: string | undefined;
}

/** What the vault wouldn't take. */
export function secretFaults(
  { name, rows }: SecretDraft,
  names: NameOptions,
  t: PageTranslate,
): SecretFaults {
  const keys = rows.map(({ key }) => key);
  // Marks each of the rows that share a key, not just the later ones: in A, B, A the first and
  // last place of A are 0 and 2, those of B both 1.
  const isRepeated = (key: string) => keys.indexOf(key) !== keys.lastIndexOf(key);
  return {
    name: itemNameFault("secret", name, names, t),
    keys: faultsOf(rows, ({ key }) => secretKeyFault(key, isRepeated(key), t)),
    values: faultsOf(rows, (row) => {
      // Measured after trimming, so a value of line breaks alone counts as missing, and 5000
      // characters followed by a break still fit.
      const value = storedValue(row);
      if (value === "") return t("vault.error-tips-missing-secret-value");
      return value.length > maxValueLength ? t("vault.error-tips-secret-value-too-long") : undefined;
    }),
    rows:
      rows.length === 0
        ? t("vault.error-tips-missing-secret-items")
        : rows.length > maxRows
          ? t("vault.error-tips-too-many-secret-values")
          : undefined,
  };
}

export const isFaultless = ({ name, keys, values, rows }: SecretFaults): boolean =>
  !name && !rows && keys.size === 0 && values.size === 0;

function faultsOf(rows: readonly SecretRow[], faultOf: (row: SecretRow) => string | undefined) {
  // Rows without a fault get no entry, which is why isFaultless can go by the size of the map.
  return new Map(
    rows.flatMap((row) => {
      const fault = faultOf(row);
      return fault === undefined ? [] : [[row.id, fault] as const];
    }),
  );
}
