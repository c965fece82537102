import type { Readable } from "./cell";
import { isRecord } from "./is-record";

/** What a cell holds now, or the cell that a store shows as `$`; any other value is its own answer. @public */
export function readCurrent<T>(value: Readable<T> | { readonly $: Readable<T> } | T): T {
  if (isReadable(value)) return value.value as T;
  const shown = (value as { $?: unknown } | null | undefined)?.$;
  return isReadable(shown) ? (shown.value as T) : (value as T);
}

function isReadable(value: unknown): value is Readable<unknown> {
  return isRecord(value) && "value" in value && "subscribe" in value;
}
