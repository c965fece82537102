import { type Document, isMap, isPair, isScalar, visit, type YAMLMap, YAMLParseError } from "yaml";
import { TooLongError } from "./too-long-error";

/** Fails for names that would take minutes to write, and notes two of the same name as a mistake. */
export function refuseOddKeys(document: Document): void {
  visit(document, {
    Collection(place, node, path) {
      if (place === "key" && namesAround(node, path) > mostNamesInNames) throw new TooLongError();
      if (isMap(node)) refuseRepeatedKeysOf(node, document);
    },
  });
}

/**
 * A map can be the name of a field, as in "{{tea}}". Names are written out as text, and so are those within them, again at
 * each level: a few hundred levels take minutes.
 */
const mostNamesInNames = 5;

/** Of how many names a node is a part. */
export function namesAround(node: unknown, path: readonly unknown[]): number {
  return [...path, node].filter((own, index) => {
    const holder = path[index - 1];
    return isPair(holder) && holder.key === own;
  }).length;
}

export function refuseRepeatedKeysOf({ items }: YAMLMap, { errors }: Document): void {
  const keys = new Set<unknown>();
  for (const { key } of items) {
    if (errors.length > 0) return; // one is enough to refuse the file
    const name = isScalar(key) ? key.value : key;
    if (keys.has(name)) {
      errors.push(new YAMLParseError([0, 0], "DUPLICATE_KEY", `Two fields are called "${String(name)}"`));
    }
    keys.add(name);
  }
}
