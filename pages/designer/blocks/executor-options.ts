import { deriveWritable, type Writable } from "#/base/cell";
import { isRecord } from "#/base/is-record";
import { noop } from "#/base/noop";
import type { NodeMeta } from "#/pages/flow/model/package/node-meta";

/** Under which name a node keeps them among what its inputs get. */
const handle = "_ZAVIK_OPTIONS";
const none: Readonly<Record<string, unknown>> = Object.freeze({});

/** What a node tells the program that runs its block. Anything but a record is left aside. */
export function executorOptions$({ manifest }: NodeMeta): Writable<unknown> {
  if (!("inputs_from" in manifest.$$)) return deriveWritable<unknown>(() => none, noop);
  const { inputs_from: sources } = manifest.$$;
  return deriveWritable<unknown>(
    () => sources.value?.find((source) => source.handle === handle)?.value ?? none,
    (value) => {
      if (!isRecord(value)) return;
      const present = sources.peek() ?? [];
      const isThere = present.some((source) => source.handle === handle);
      sources.set(
        isThere
          ? present.map((source) => (source.handle === handle ? { ...source, value } : source))
          : [...present, { handle, value }],
      );
    },
  );
}
