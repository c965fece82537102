import { mayHoldOneOf } from "./rewrite-manifest";
import type { YamlPart } from "./yaml-part";
import { unlessBroken } from "./yaml-values";

type IsGone = (entry: YamlPart, list: string) => boolean;

/** The same without some entries of its lists, however deep. They are only looked for where one of `terms` stands. */
export function withoutEntries(part: YamlPart, terms: readonly string[], isGone: IsGone): YamlPart {
  const entries = mayHoldOneOf(terms, part.lines.text) && unlessBroken(() => part.entries);
  if (!entries) return part;
  const left = [...entries.values()]
    .filter((entry) => !isGone(entry, part.name))
    .map((entry) => withoutEntries(entry, terms, isGone));
  const isSame = left.length === entries.size && left.every((entry) => entry === entries.get(entry.name));
  return isSame ? part : part.with(left);
}

/** The same without some nodes and all that refers to them, as the designers take nodes away. */
export function withoutNodes(manifest: YamlPart, ids: ReadonlySet<string>): YamlPart {
  return withoutEntries(manifest, [...ids], (entry, list) => {
    if (list === "forward_previews") return ids.has(entry.content);
    return list === "from_node" ? ids.has(textIn(entry, "node_id")) : list === "nodes" && ids.has(entry.name);
  });
}

export function textIn(entry: YamlPart, field: string): string {
  return unlessBroken(() => entry.entries?.get(field)?.content) ?? "";
}
