import { decodeBase64Utf8, encodeBase64Utf8 } from "#/base/base64";
import { firstByKey } from "#/base/first-by-key";
import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { fieldsOf, listOf, textOf } from "#/base/read-fields";
import type { NodeType } from "#/pages/flow/model/manifest/manifest-tables";
import type { TextsByLanguage, TranslationTable } from "#/pages/flow/model/translations/translation-tables";
import { nestsTooDeep } from "#/pages/flow/model/yaml/check-room";
import { type NodeUIData, readNodeUIData } from "../layout/node-ui-data";

/** A node or comment on its way to another place, with all that it needs there. */
export interface CopiedNode {
  readonly nodeId: string;
  readonly type: NodeType | "comment";
  /** As the manifest holds it. A comment has none. */
  readonly data?: Readonly<Record<string, unknown>>;
  readonly ui: NodeUIData;
  /** The package of its block. */
  readonly packageName?: string;
  readonly packageVersion?: string;
  readonly scriptletSource?: string;
}

export interface CopiedNodes {
  readonly flowPath: string;
  readonly packageName: string;
  readonly packageVersion: string;
  readonly nodes: readonly CopiedNode[];
  /** The texts to which they refer, by language. */
  readonly texts?: TextsByLanguage;
}

const types: readonly string[] = [
  "task",
  "subflow",
  "slot",
  "value",
  "condition",
  "comment",
] satisfies CopiedNode["type"][];
const [opening, closing] = ['<span data-zavik="', '"></span>'];
/** Any page can fill the clipboard, and each handle of a node takes its time. */
const limits = { characters: 20_000_000, nodes: 2000, handles: 2000 };

/** Other programs see nothing in it. */
export function toClipboardHtml(copied: CopiedNodes): string {
  return opening + encodeBase64Utf8(toClipboardText(copied)) + closing;
}

export function toClipboardText(copied: CopiedNodes): string {
  return JSON.stringify(copied, undefined, 2);
}

/** Reads what a clipboard holds; nothing when that aren't nodes. The markup is taken apart as text, and never shown. */
export function fromClipboard(html: string, text: string): CopiedNodes | undefined {
  if (html.length > limits.characters || text.length > limits.characters) return undefined;
  const start = html.indexOf(opening);
  const end = html.lastIndexOf(closing);
  return readCopiedNodes(
    tryParseJson(start >= 0 && end > start ? tryDecode(html.slice(start + opening.length, end)) : text),
  );
}

function tryDecode(base64: string): string {
  try {
    return decodeBase64Utf8(base64);
  } catch {
    return "";
  }
}

function readCopiedNodes(stored: unknown): CopiedNodes | undefined {
  if (!isRecord(stored) || !textOf(stored.flowPath)) return undefined;
  const nodes = listOf(stored.nodes).slice(0, limits.nodes).flatMap(readNode);
  if (nodes.length === 0) return undefined;
  const byId = firstByKey(nodes, ({ nodeId, type }) => JSON.stringify([nodeId, type === "comment"]));
  const texts = isRecord(stored.texts) ? stored.texts : {};
  return {
    flowPath: textOf(stored.flowPath)!,
    packageName: textOf(stored.packageName) ?? "",
    packageVersion: textOf(stored.packageVersion) ?? "",
    nodes: [...byId.values()],
    texts: { en: readTable(texts.en), "zh-CN": readTable(texts["zh-CN"]) },
  };
}

function readNode(stored: unknown): readonly CopiedNode[] {
  if (!isRecord(stored)) return [];
  const { nodeId, type, data, ui } = stored;
  if (typeof nodeId !== "string" || nodeId === "" || !types.includes(type as string)) return [];
  if (type !== "comment" && !isRecord(data)) return [];
  if (nestsTooDeep(data) || mostHandlesIn(fieldsOf(data)) > limits.handles) return [];
  return [
    {
      nodeId,
      type: type as CopiedNode["type"],
      data: isRecord(data) ? data : undefined,
      ui: readNodeUIData(ui),
      packageName: textOf(stored.packageName),
      packageVersion: textOf(stored.packageVersion),
      scriptletSource: textOf(stored.scriptletSource),
    },
  ];
}

/** How long the longest list of what stands in rows on a node is. */
function mostHandlesIn(data: Readonly<Record<string, unknown>>): number {
  const { values, inputs_from, slots, conditions, task } = data;
  const definitions = [data, fieldsOf(task)].flatMap(({ inputs_def, outputs_def }) => [
    inputs_def,
    outputs_def,
  ]);
  const lists = [values, inputs_from, slots, fieldsOf(conditions).cases, ...definitions];
  return Math.max(...lists.map((list) => listOf(list).length));
}

function readTable(stored: unknown): TranslationTable {
  const entries = Object.entries(isRecord(stored) ? stored : {});
  return Object.fromEntries(entries.filter(([, text]) => typeof text === "string")) as TranslationTable;
}
