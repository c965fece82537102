import { deepEqual } from "./equality";

/** Lays on a record what has become of another one: each field that was changed, added or taken away there. */
export function layChanges<Value extends object>(on: Value, before: Value, after: Value): Value {
  const fields = new Map(Object.entries(on));
  const [former, latter] = [before, after].map((record) => new Map<string, unknown>(Object.entries(record)));
  for (const name of new Set([...former!.keys(), ...latter!.keys()])) {
    if (deepEqual(former!.get(name), latter!.get(name))) continue;
    if (latter!.has(name)) fields.set(name, latter!.get(name));
    else fields.delete(name);
  }
  return Object.fromEntries(fields) as Value;
}
