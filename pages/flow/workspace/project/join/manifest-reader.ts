import { parseYaml, writeYaml } from "../../../model/manifest/yaml-text";
import { YamlPart } from "./yaml-part";

/** Cuts each text of a manifest once, however often it is asked for. */
export class ManifestReader {
  readonly #files = new Map<string, YamlPart>();

  read(text: string): YamlPart {
    let file = this.#files.get(text);
    if (!file) this.#files.set(text, (file = YamlPart.ofFile(toPlainYaml(text))));
    return file;
  }

  /** The nodes by their ids; nothing where there is no text that can be parsed. */
  nodesOf(text: string | undefined): ReadonlyMap<string, YamlPart> | undefined {
    if (text === undefined) return undefined;
    try {
      const fields = this.read(text).entries;
      return (fields?.get("nodes") ?? fields?.get("slot_nodes"))?.entries ?? new Map<string, YamlPart>();
    } catch {
      return undefined;
    }
  }
}

/** With plain line ends, and without references from one place of the file to another, which must stand together. */
function toPlainYaml(text: string): string {
  const plain = text.replaceAll("\r\n", "\n").replace(/(?<!\n)$/, "\n");
  const hasReferences = /(?:^|[\s[{,])&[^\s&]/m.test(plain) && /(?:^|[\s[{,])\*[^\s*]/m.test(plain);
  return hasReferences ? writeYaml(parseYaml(plain)) : plain;
}
