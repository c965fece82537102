/**
 * How much two texts have in common, from 0 to 1: lines, or what stands between commas. The field that names an entry
 * doesn't count.
 */
export function likeness(a: string, b: string, nameField = "node_id", of = Math.max): number {
  const [parts, others] = [a, b].map((text) => partsOf(text, nameField));
  if (parts!.length + others!.length === 0) return 1;
  const free = new Map<string, number>();
  for (const part of parts!) free.set(part, (free.get(part) ?? 0) + 1);
  let common = 0;
  for (const part of others!) {
    const left = free.get(part) ?? 0;
    if (left > 0) common++;
    free.set(part, left - 1);
  }
  return common / of(parts!.length, others!.length);
}

/** A text that is the same for all that have everything in common. */
export function contentOf(text: string, nameField = "node_id"): string {
  return partsOf(text, nameField).toSorted().join("\n");
}

function partsOf(text: string, nameField: string): readonly string[] {
  const parts = text.split(/[\n,{}[\]]/).map((part) => part.replace(/^\s*(?:- *)?/, "").trim());
  return parts.filter((part) => part !== "" && !part.startsWith(`${nameField}:`));
}
