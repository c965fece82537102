/** Replaces the indentation of every line: each leading `from` becomes one `to`. */
export function reindent(text: string, from: string, to: string): string {
  if (from === to || from === "") return text;
  return text
    .split("\n")
    .map((line) => {
      let depth = 0;
      while (line.startsWith(from, depth * from.length)) depth++;
      return to.repeat(depth) + line.slice(depth * from.length);
    })
    .join("\n");
}
