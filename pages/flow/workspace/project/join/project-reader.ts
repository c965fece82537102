import { tryParseJson } from "#/base/json";
import { fieldsOf } from "#/base/read-fields";
import { layoutPathOf } from "../../../model/identifiers";
import { parseYaml, writeYaml } from "../../../model/yaml/yaml-text";
import { saysMore } from "./join-parts";
import { YamlPart } from "./yaml-part";

type Texts = ReadonlyMap<string, string>;
type Json = Readonly<Record<string, unknown>>;

/** Reads the text of each file once, however often it is asked for. */
export class ProjectReader {
  readonly #manifests = new Map<string, YamlPart>();
  readonly #tables = new Map<string, unknown>();

  manifest(text: string): YamlPart {
    let manifest = this.#manifests.get(text);
    if (!manifest) this.#manifests.set(text, (manifest = YamlPart.ofFile(toPlainYaml(text))));
    return manifest;
  }

  /** The nodes by their ids; nothing where there is no text that can be parsed. */
  nodesOf(text: string | undefined): ReadonlyMap<string, YamlPart> | undefined {
    if (text === undefined) return undefined;
    try {
      const fields = this.manifest(text).entries;
      return (fields?.get("nodes") ?? fields?.get("slot_nodes"))?.entries ?? new Map<string, YamlPart>();
    } catch {
      return undefined;
    }
  }

  /** Whether a manifest holds something that another one doesn't, or nobody can tell. */
  saysMore(text: string, other: string): boolean {
    try {
      return saysMore(this.manifest(text), this.manifest(other));
    } catch {
      return true;
    }
  }

  /** What a JSON file holds, which nobody changes. An empty one holds no fields. */
  table(text = ""): unknown {
    if (!this.#tables.has(text)) this.#tables.set(text, tryParseJson(text.trim() || "{}"));
    return this.#tables.get(text);
  }

  /** What the layout beside a manifest keeps of nodes or comments, by their ids. */
  looks(files: Texts, manifestPath: string, shelf: "nodes" | "commentNodes"): Json {
    return fieldsOf(fieldsOf(this.table(files.get(layoutPathOf(manifestPath))))[shelf]);
  }
}

/** With plain line ends, and without references from one place of the file to another, which must stand together. */
function toPlainYaml(text: string): string {
  const plain = text.replaceAll("\r\n", "\n").replace(/(?<!\n)$/, "\n");
  const hasReferences =
    plain.includes("&") && /(?:^|[\s[{,])&[^\s&]/m.test(plain) && /(?:^|[\s[{,])\*[^\s*]/m.test(plain);
  return hasReferences ? writeYaml(parseYaml(plain)) : plain;
}
