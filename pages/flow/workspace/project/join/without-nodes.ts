import type { YamlPart } from "./yaml-part";

/** The same without some nodes and all that refers to them, as the designers take nodes away. */
export function withoutNodes(part: YamlPart, ids: ReadonlySet<string>, list = ""): YamlPart {
  const isNamed = [...ids].some((id) => part.lines.text.includes(id));
  const entries = isNamed && part.entries;
  if (!entries) return part;
  const isGone = (entry: YamlPart) => {
    if (part.name === "forward_previews") return ids.has(entry.content);
    if (part.name === "nodes" && list === "") return ids.has(entry.name);
    return part.name === "from_node" && ids.has(entry.entries?.get("node_id")?.content ?? "");
  };
  const left = [...entries.values()]
    .filter((entry) => !isGone(entry))
    .map((entry) => withoutNodes(entry, ids));
  const isSame = left.length === entries.size && left.every((entry) => entry === entries.get(entry.name));
  return isSame ? part : part.with(left);
}
