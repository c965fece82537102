import { bindMapEntries } from "#/base/bind-map-entries";
import { batch } from "#/base/cell";
import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import type { ReadableMap } from "#/base/reactive-map";
import { fieldsOf } from "#/base/read-fields";
import type { SaveQueue } from "#/base/save-queue";
import { layoutPathOf } from "#/pages/flow/model/identifiers";
import type { WorkspaceFiles } from "#/pages/flow/workspace/files/workspace-files";
import { type NodeUIData, readNodeUIData } from "./node-ui-data";
import type { NodeUIStore } from "./node-ui-store";

const shelves = ["nodes", "pseudoNodes", "commentNodes"] as const;
type Shelf = (typeof shelves)[number];

/** Whatever has a place on the canvas. */
type Placed = ReadableMap<string, { readonly ui: NodeUIStore }>;

interface DesignerUIStoreOptions {
  readonly manifestPath: string;
  readonly files: Pick<WorkspaceFiles, "read" | "write" | "freePath">;
  /** Absent for a designer that only shows. */
  readonly saves: Pick<SaveQueue, "schedule" | "collect"> | undefined;
  /** False while nobody can tell which nodes there are. */
  readonly canSave: () => boolean;
}

const saveDelayMs = 400;

/**
 * The look of a designer, kept in a file beside its manifest. It remembers what has left the canvas too: a node that comes
 * back stands where it stood.
 */
export class DesignerUIStore implements Disposable {
  /** Where a file that nobody can read was put aside: comments stand nowhere else. */
  readonly brokenPath: string | undefined;

  readonly #path: string;
  readonly #options: DesignerUIStoreOptions;
  readonly #remembered: Readonly<Record<Shelf, Map<string, NodeUIData>>>;
  readonly #placed: Partial<Record<Shelf, Placed>> = {};
  readonly #bag = new DisposableBag();
  /** How all looked when it was last saved, or taken over. Null for a file that is to go. */
  #known: string | null | undefined;

  constructor(options: DesignerUIStoreOptions) {
    const { files, manifestPath, saves } = options;
    this.#options = options;
    this.#path = layoutPathOf(manifestPath);
    const text = files.read(this.#path) || "{}";
    const stored = tryParseJson(text);
    if (!isRecord(stored) && saves) {
      this.brokenPath = files.freePath(this.#path.replace(/\.ui\.zv\.json$/, ".broken.ui.zv.json"));
      files.write(this.brokenPath, text);
      files.write(this.#path, "{}"); // who opens it again needn't hear of it again
    }
    this.#remembered = {
      nodes: new Map(entriesOf(stored, "nodes")),
      pseudoNodes: new Map(entriesOf(stored, "pseudoNodes")),
      commentNodes: new Map(entriesOf(stored, "commentNodes")),
    };
  }

  /** The ids that the file names, in its order. */
  idsOf(shelf: Shelf): readonly string[] {
    return [...this.#remembered[shelf].keys()];
  }

  dataOf(shelf: Shelf, id: string): NodeUIData | undefined {
    return this.#placed[shelf]?.peek(id)?.ui.uiData$.peek() ?? this.remembered(shelf, id);
  }

  /** How something looked when it left, or as the file has it. */
  remembered(shelf: Shelf, id: string): NodeUIData | undefined {
    return this.#remembered[shelf].get(id);
  }

  /** The id is about to stand for something else. */
  forget(shelf: Shelf, id: string): void {
    this.#remembered[shelf].delete(id);
  }

  /** Gives something that is about to come its look. */
  remember(shelf: Shelf, id: string, data: NodeUIData): void {
    this.#remembered[shelf].set(id, data);
  }

  /** Saves what stands in a map from now on, each time that it changes. */
  follow(shelf: Shelf, placed: Placed): void {
    this.#placed[shelf] = placed;
    this.#bag.add(placed.subscribe(this.save));
    this.#bag.add(
      bindMapEntries(placed, ({ ui }, id) => {
        const stop = ui.uiData$.subscribe(this.save);
        return () => {
          stop();
          this.remember(shelf, id, ui.uiData$.peek());
        };
      }),
    );
  }

  /**
   * Takes over what another window has written into the file: all that was changed here is joined with it already.
   * `showComments` shows these and no others.
   */
  takeOver(text: string, showComments: (ids: readonly string[]) => void): void {
    const stored = text === this.#known ? undefined : tryParseJson(text || "{}");
    if (!isRecord(stored)) return;
    const own = [...(this.#placed.commentNodes?.$.peek().keys() ?? [])];
    batch(() => {
      for (const shelf of shelves) {
        for (const [id, data] of entriesOf(stored, shelf)) {
          const ui = this.#placed[shelf]?.peek(id)?.ui;
          ui?.setUIData({ ...data, rfNode: data.rfNode ?? ui.uiData$.peek().rfNode });
          this.remember(shelf, id, data);
        }
      }
      const ids = entriesOf(stored, "commentNodes").map(([id]) => id);
      // What couldn't be saved yet is in no file.
      showComments(this.#options.canSave() ? ids : [...new Set([...ids, ...own])]);
    });
    // Who only looks writes nothing: the other window may have changed more since.
    this.#known = this.#text();
  }

  readonly save = (): void => {
    this.#options.saves?.schedule(this.#path, () => this.#write(), saveDelayMs);
  };

  /** Call it before what it follows is emptied. */
  dispose(): void {
    this.#options.saves?.collect(this.#path);
    this.#bag.dispose();
  }

  /** Nothing when there is nothing to save, and null when the file is to go. */
  #write(): string | null | undefined {
    if (!this.#options.canSave()) return undefined;
    const text = this.#text();
    return text === this.#known ? undefined : (this.#known = text);
  }

  #text(): string | null {
    const filled = shelves.flatMap((shelf) => {
      const placed = [...(this.#placed[shelf]?.$.peek() ?? [])];
      const entries = placed.map(([id, { ui }]) => [id, ui.uiData$.peek()] as const);
      return entries.length > 0 ? [[shelf, Object.fromEntries(entries)] as const] : [];
    });
    return filled.length > 0 ? JSON.stringify(Object.fromEntries(filled), undefined, 2) : null;
  }
}

function entriesOf(stored: unknown, shelf: Shelf): readonly (readonly [id: string, data: NodeUIData])[] {
  const entries = Object.entries(fieldsOf(fieldsOf(stored)[shelf]));
  return entries.map(([id, data]) => [id, readNodeUIData(data)]);
}
