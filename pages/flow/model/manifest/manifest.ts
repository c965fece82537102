import { type Document, isMap, type YAMLMap } from "yaml";
import { type CallableEvent, createEvent, sendEvent } from "#/base/callable-event";
import { batch, cell, type Readable } from "#/base/cell";
import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import type { Disposable } from "#/base/lifetime";
import { type ReadableMap, ReactiveMap } from "#/base/reactive-map";
import { NoRoomError } from "#/pages/client/no-room-error";
import type { LiveFile } from "../live-file";
import type { ManifestType } from "../package-files";
import { TextVersions } from "../text-versions";
import { tokensIn } from "../yaml/check-room";
import { TooLongError } from "../yaml/too-long-error";
import { mostTokens, parseYaml, writeYaml } from "../yaml/yaml-text";
import type { Formats } from "./format";
import { ManifestRecord } from "./manifest-record";
import { manifestTables } from "./manifest-tables";
import { type NodeManifest, readNode } from "./node-manifest";
import { PlainSource, type RecordSource, YamlSource } from "./record-source";

/** The designer makes something of each, in one go. */
const mostNodes = 5000;

/** What a node begins as; the other keys are those of its manifest. */
export interface NodeData {
  readonly node_id: string;
  readonly [key: string]: unknown;
}

/**
 * A manifest file as an object. What is set in its fields and nodes goes into the tree of its text, where comments, the
 * order of keys and everything unknown stay as they are.
 */
class TypedManifest<Type extends ManifestType>
  extends ManifestRecord<(typeof manifestTables)[Type]>
  implements LiveFile, Disposable
{
  readonly path: string;
  readonly type: Type;
  /** By id, in the order of the file. Of two with the same id the later one counts. */
  readonly nodes: ReadableMap<string, NodeManifest>;
  readonly error$: Readable<Error | undefined>;
  readonly onDidEdit: CallableEvent<void> = createEvent();

  readonly #nodes = new ReactiveMap<string, NodeManifest>();
  readonly #error$ = cell<Error | undefined>(undefined);
  readonly #editable: boolean;
  #hasRead = false;
  #document: Document | undefined;
  /** Nothing where it has to be counted. */
  #room: number | undefined;
  readonly #versions = new TextVersions();

  /** One that isn't `editable` belongs to an installed package. */
  constructor(type: Type, path: string, text: string, editable: boolean) {
    super(manifestTables[type], new PlainSource({}));
    this.path = path;
    this.type = type;
    this.nodes = this.#nodes;
    this.error$ = this.#error$;
    this.#editable = editable;
    this.expectText()(text);
  }

  takeText(): string | undefined {
    return this.#versions.take(() => writeYaml(this.#document!));
  }

  expectText(): (text: string) => void {
    return this.#versions.expect((text) => batch(() => this.#read(text)));
  }

  /** How much can still be added, in words and signs: a file that says more can't be opened again. */
  get room(): number {
    return (this.#room ??= mostTokens - tokensIn(this.toJSON()));
  }

  /** Fails where the file has no room for all of this. */
  checkRoom(data: unknown): void {
    if (tokensIn(data, mostTokens) > this.room) throw new NoRoomError();
  }

  /**
   * Adds nodes at the end of the list. One whose id is in use replaces what stands under it, in the same place. Fails where
   * there is no room for them.
   */
  upsertNodes(nodes: readonly NodeData[]): void {
    const source = this.source;
    if (!(source instanceof YamlSource)) return;
    this.checkRoom(nodes);
    if (this.#nodes.$.peek().size + nodes.length > mostNodes) throw new NoRoomError();
    const room = this.room - tokensIn(nodes);
    const fresh: NodeData[] = [];
    for (const node of nodes) {
      const known = this.#nodes.peek(node.node_id)?.source as YamlSource | undefined;
      if (known) known.replace(node);
      else fresh.push(node);
    }
    if (fresh.length > 0) source.append(this.#nodesKey, fresh);
    this.#room = room; // or more, where others were replaced
    this.#readNodes(nodes.map((node) => node.node_id));
  }

  /** Takes over nodes of another manifest as they stand there. */
  adoptNodes(nodes: readonly NodeManifest[]): void {
    if (!(this.source instanceof YamlSource)) return;
    this.source.append(
      this.#nodesKey,
      nodes.map(({ source }) => source.copy()),
    );
    this.#readNodes([]);
  }

  /** Takes over all fields of a block that had no file of its own. */
  adoptFields({ source }: ManifestRecord<Formats>): void {
    if (!(this.source instanceof YamlSource)) return;
    this.source.extend(source.copy());
    this.rebind(this.source);
  }

  removeNodes(ids: readonly string[]): void {
    const source = this.source;
    const leaving = ids.flatMap((id) => this.#nodes.peek(id) ?? []);
    if (!(source instanceof YamlSource) || leaving.length === 0) return;
    source.remove(
      this.#nodesKey,
      leaving.map((node) => node.source),
    );
    this.#readNodes([]);
  }

  /** Gives a node another id. It keeps its place; references to it are the caller's to change. */
  renameNode(id: string, newId: string): void {
    const node = this.#nodes.peek(id);
    if (!node?.writable || this.#nodes.peek(newId)) return;
    node.source.write("node_id", newId, { read: (value) => value as string });
    this.#readNodes([newId]);
  }

  dispose(): void {
    this.onDidEdit.dispose();
    this.#nodes.dispose();
  }

  get #nodesKey(): string {
    return this.type === "task" ? "slot_nodes" : "nodes";
  }

  /** A package that says much comes as JSON, which is read at once. */
  #read(text: string): void {
    const data = this.#editable || !text.startsWith("{") ? undefined : tryParseJson(text);
    if (isRecord(data)) {
      this.#error$.set(undefined);
      return this.#show(new PlainSource(data));
    }
    const document = parseYaml(text);
    const root = rootOf(document);
    const error = document.errors[0] ?? (root ? undefined : new Error("The file holds no fields"));
    this.#error$.set(error);
    this.#document = this.#editable && !error ? document : undefined;
    // Much hangs on a package: as long as its file doesn't parse, what it said before holds.
    if (error && this.type === "package" && this.#hasRead) return this.rebind(new PlainSource(this.toJSON()));
    this.#show(this.#document ? new YamlSource(document, root!, this.#onWrite) : plain(document));
  }

  #show(source: RecordSource): void {
    this.#hasRead = true;
    this.#room = undefined;
    this.rebind(source);
    this.#readNodes();
    if (this.#nodes.$.peek().size > mostNodes) this.#error$.set(new TooLongError());
  }

  /** Brings the nodes in line with the file: all of them, or those that are new and those of these ids. */
  #readNodes(changed?: readonly string[]): void {
    const nodes = this.source.recordsAt(this.#nodesKey).flatMap((source) => {
      const id = source.read("node_id");
      const node = this.#nodes.peek(id as string);
      const same = changed && !changed.includes(id as string) && node && isSameRecord(node.source, source);
      return (same ? node : readNode(source, node)) ?? [];
    });
    this.#nodes.replace(nodes.map((node) => [node.nodeId, node]));
  }

  readonly #onWrite = (): void => {
    this.#versions.noteEdit();
    this.#room = undefined;
    sendEvent(this.onDidEdit, undefined);
  };
}

export type ManifestOf<Type extends ManifestType> = TypedManifest<Type>;
export type FlowLikeManifest = ManifestOf<"flow"> | ManifestOf<"subflow"> | ManifestOf<"slotflow">;

export function createManifest<Type extends ManifestType>(
  type: Type,
  path: string,
  text: string,
  editable: boolean,
): ManifestOf<Type> {
  return new TypedManifest(type, path, text, editable);
}

/** The fields of a file; an empty one gets them when the first is written. Nothing for a file that is a list or a text. */
function rootOf(document: Document): YAMLMap | undefined {
  document.contents ??= document.createNode({}) as never;
  return isMap(document.contents) ? document.contents : undefined;
}

function isSameRecord(a: RecordSource, b: RecordSource): boolean {
  return a instanceof YamlSource && b instanceof YamlSource && a.map === b.map;
}

/** What could be read of a text with errors, for people to look at. */
function plain(document: Document): RecordSource {
  try {
    return new PlainSource(document.toJS());
  } catch {
    return new PlainSource({});
  }
}
