import { deriveWritable, type Readable, type Writable } from "#/base/cell";
import { vaultReferencesIn } from "#/pages/client/vault-reference";

/**
 * A cell as the code of a package may write it. A run puts what lies in the vault in place of each reference, and hands it
 * to the package, so its code writes none that the value doesn't hold. A schema's own options become values, too.
 */
export function withoutNewReferences<T>(cell$: Writable<T>, schema$: Readable<unknown> = cell$): Writable<T> {
  return deriveWritable(
    () => cell$.value,
    (next) => {
      // The values of such a handle need no wrapping.
      const isBare = vaultReferencesIn(schema$.peek()).length > 0;
      const held = new Set(vaultReferencesIn(cell$.peek(), isBare));
      const added = vaultReferencesIn(next, isBare).filter((reference) => !held.has(reference));
      if (added.length === 0) cell$.set(next);
      else console.warn("[PackageCode] a package wanted to write into a value what leads into the vault");
    },
  );
}
