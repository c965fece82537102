import { fieldWeight, mostInField } from "#/base/foreign-text/field-weight";
import { isLongWhenIndented, tryStringifyJson } from "#/base/json";
import { textOf } from "#/base/read-fields";
import { guessesSecret, namesSecret, vaultReferencesIn } from "#/pages/client/vault-reference";
import { namesUserFile } from "#/pages/client/workspace-paths";
import { type HandleGroup, type InputHandleDef, isHandleGroup } from "../../model/handle-definition";

/** How much may say what the values of all inputs of a block look like, in letters. */
const mostTypes = 400_000;

/** The inputs of a block. What is beyond all measure the cloud alone knows. */
export function offeredInputs<Entry extends InputHandleDef | HandleGroup>(
  entries: readonly Entry[],
): readonly Entry[] {
  const hasRoomForValue = roomForValues();
  const hasRoomForType = measure(mostTypes, (text) => text.length);
  return withoutRepeatedNames(entries).map((entry) => {
    if (isHandleGroup(entry)) return entry;
    const { value, json_schema } = entry as InputHandleDef;
    return {
      ...entry,
      ...(!hasRoomForValue(value) && { value: undefined }),
      ...(!hasRoomForType(json_schema) && { json_schema: {} }),
    };
  });
}

/**
 * A run has one value for each name. What one input proposes as a text could reach another of the same name as a file or
 * secret of the user, so there people begin with nothing.
 */
function withoutRepeatedNames<Entry extends InputHandleDef | HandleGroup>(
  entries: readonly Entry[],
): readonly Entry[] {
  const counts = new Map<string, number>();
  const countOf = ({ handle }: InputHandleDef) => counts.get(handle) ?? 0;
  for (const entry of entries) if (!isHandleGroup(entry)) counts.set(entry.handle, countOf(entry) + 1);
  const shown = new Set<string>();
  return entries.flatMap((entry) => {
    if (isHandleGroup(entry) || countOf(entry) === 1) return offeredInput(entry);
    if (shown.has(entry.handle)) return [];
    shown.add(entry.handle);
    return { ...entry, value: null, json_schema: {}, schema_overrides: undefined };
  });
}

/** Tells of one value after the other whether the fields of a block still have room for it. */
export const roomForValues = (): ((value: unknown) => boolean) => measure(mostInField, fieldWeight);

/** Tells of one thing after the other whether it still fits. */
function measure(room: number, weightOf: (text: string) => number): (data: unknown) => boolean {
  return (data) => {
    if (data === undefined) return true;
    const text = textOf(data) ?? (isLongWhenIndented(data, room) ? undefined : tryStringifyJson(data));
    const weight = text === undefined ? Infinity : weightOf(text);
    if (weight > room) return false;
    room -= weight;
    return true;
  };
}

/**
 * An input as a package may offer it to everybody. What it proposes goes to the package with the next run, which puts the
 * user's secrets and files in place of what stands for them. These the user alone chooses.
 */
export function offeredInput<Entry extends InputHandleDef | HandleGroup>(entry: Entry): Entry {
  if (isHandleGroup(entry)) return entry;
  const { value, json_schema, schema_overrides } = entry as InputHandleDef;
  const type = [json_schema, schema_overrides];
  const asksVault = vaultReferencesIn(type).length > 0;
  // A value may get another type than it has here: by a newer version, or as one of the inputs that nodes add.
  const isUsers =
    guessesSecret(value) || vaultReferencesIn(value, asksVault).length > 0 || namesUserFile(value);
  // The options of a type are proposals, too.
  const offersUsers = (asksVault && namesSecret(type)) || namesUserFile(type);
  return {
    ...entry,
    // And not nothing: for that the cloud takes what the package proposes.
    ...((isUsers || offersUsers) && { value: null }),
    ...(offersUsers && { json_schema: {}, schema_overrides: undefined }),
  };
}
