import { tryParseJson } from "#/base/json";
import { fieldsOf } from "#/base/read-fields";
import type { ProjectReader } from "./project-reader";

type Texts = ReadonlyMap<string, string>;

/** The nodes, comments and files that name something, as far as they aren't as they were in `base`. */
export function usersOf(files: Texts, base: Texts, name: string, reader: ProjectReader): ReadonlySet<string> {
  const users = new Set<string>();
  for (const [path, text] of files) {
    if (text === base.get(path) || !isNamedIn(text, name)) continue;
    const parts = path.endsWith(".json") ? commentsOf(text) : nodesOf(reader, text);
    const found = parts.filter(([, part]) => isNamedIn(part, name));
    for (const id of found.length > 0 ? found.map(([own]) => own) : [""]) users.add(`${path} ${id}`);
  }
  return users;
}

/** Whether a text holds this name, and not just a longer one. */
function isNamedIn(text: string, name: string): boolean {
  for (let start = text.indexOf(name); start >= 0; start = text.indexOf(name, start + 1)) {
    if (!/[\w#-]/.test(text[start + name.length] ?? "")) return true;
  }
  return false;
}

type Parts = readonly (readonly [id: string, text: string])[];

function nodesOf(reader: ProjectReader, text: string): Parts {
  return Array.from(reader.nodesOf(text) ?? [], ([id, { lines }]) => [id, lines.text] as const);
}

function commentsOf(layout: string): Parts {
  const comments = fieldsOf(fieldsOf(tryParseJson(layout))["commentNodes"]);
  return Object.entries(comments).map(([id, comment]) => [id, JSON.stringify(comment)]);
}
