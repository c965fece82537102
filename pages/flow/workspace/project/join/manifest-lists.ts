// What the lists in manifests hold, and what tells their entries apart.

/** The fields that name an entry: the first of these combinations that it has. */
const namesOfEntries = new Map<string, readonly (readonly string[])[]>([
  ["nodes", [["node_id"]]],
  ["slot_nodes", [["node_id"]]],
  ["slots", [["slot_node_id"]]],
  ["inputs_def", [["handle"], ["group"]]],
  ["outputs_def", [["handle"], ["group"]]],
  ["additional_inputs_def", [["handle"]]],
  ["additional_outputs_def", [["handle"]]],
  ["values", [["handle"]]],
  ["cases", [["handle"]]],
  ["inputs_from", [["handle"]]],
  ["outputs_from", [["handle"]]],
  ["from_flow", [["input_handle"]]],
  ["from_node", [["node_id", "output_handle"]]],
  ["widgets", [["name"]]],
]);

const things = new Set(["nodes", "slot_nodes", "slots", "inputs_def", "outputs_def", "values", "cases"]);

export function hasNamedEntries(list: string): boolean {
  return namesOfEntries.has(list);
}

/** Lists and maps of which nobody takes anything but single entries away. */
export function onlyHoldsOthers(key: string): boolean {
  return namesOfEntries.has(key) || ["ui", "blocks", "dependencies", "forward_previews"].includes(key);
}

/** Whether people put the entries there themselves, and not just settings of something else. */
export function holdsThings(list: string): boolean {
  return things.has(list);
}

/** Below these stands what people have entered. It only looks like the lists of a manifest. */
export function holdsFreeData(key: string): boolean {
  return key === "value" || key === "json_schema" || key === "schema_overrides";
}

/** What an entry is called among the others of its list. Nothing where it has no name. */
export function nameOfEntry(list: string, read: (field: string) => string | undefined): string | undefined {
  for (const fields of namesOfEntries.get(list) ?? []) {
    const names = fields.map(read);
    // A group can be called like a handle.
    if (!names.includes(undefined)) return fields[0] === "group" ? `[${names[0]}]` : names.join(".");
  }
  return undefined;
}
