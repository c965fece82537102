import { useState } from "react";
import { sameItems } from "#/base/equality";
import { keepKeys } from "./keep-keys";

/** Keys for the rows of these names. They outlast new names, and so does the focus in a row. */
export function useRowKeys(names: readonly string[]): ReadonlyMap<string, number> {
  const [keys, setKeys] = useState(() => keepKeys(new Map(), names));
  if (sameItems([...keys.keys()], names)) return keys;
  const next = keepKeys(keys, names);
  setKeys(next);
  return next;
}
