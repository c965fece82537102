import { deriveWritable, type Writable } from "./cell";
import { persistedCell } from "./persisted-cell";

interface Range {
  readonly initial: number;
  readonly smallest: number;
  readonly largest: number;
}

/** How large the user has made something, in pixels. It stays within its range, whoever sets it. */
export function storedSize(key: string, { initial, smallest, largest }: Range): Writable<number> {
  const clamp = (size: number) => Math.min(largest, Math.max(smallest, size));
  const stored$ = persistedCell({ key, read: (text) => clamp(Number(text) || initial), write: String });
  return deriveWritable(
    () => stored$.value,
    (size) => stored$.set(clamp(size)),
  );
}
