import type { Disposable } from "#/base/lifetime";
import { type ReadableMap, ReactiveMap } from "#/base/reactive-map";
import { sleep } from "#/base/sleep";
import { manifestFolder, type NamedManifestType, parseManifestPath } from "../identifiers";
import type { LiveFile } from "../live-file";
import { createManifest, type ManifestOf } from "../manifest/manifest";
import type { ListedManifest, PackageFiles } from "../package-files";
import { parseAhead } from "../yaml/parse-ahead";
import type { ManifestMeta } from "./manifest-meta";

/** So long files are opened in one go. */
const busyMs = 20;

interface ManifestStoreOptions<Type extends NamedManifestType, Meta> {
  readonly type: Type;
  readonly packageDir: string;
  readonly editable: boolean;
  readonly files: PackageFiles;
  readonly createMeta: (manifest: ManifestOf<Type>) => Meta;
  readonly onDidEdit: (file: LiveFile) => void;
}

/** All manifests of one kind in a package. Whoever changes files on disk tells it afterwards. */
export class ManifestStore<
  Type extends NamedManifestType,
  Meta extends ManifestMeta<Type>,
> implements Disposable {
  /** Follows each name alone. */
  readonly byName: ReadableMap<string, Meta>;

  readonly #metas = new ReactiveMap<string, Meta>([], { onRemoved: (meta) => meta.dispose() });
  readonly #options: ManifestStoreOptions<Type, Meta>;
  #refreshes = 0;
  #newestList = 0;
  /** The newest refresh that had begun when a manifest was removed, by name: what was read before can't bring it back. */
  readonly #removedDuring = new Map<string, number>();

  constructor(options: ManifestStoreOptions<Type, Meta>) {
    this.#options = options;
    this.byName = this.#metas;
  }

  /** Reads cells. */
  getByPath(path: string): Meta | undefined {
    const meta = this.#metas.get(parseManifestPath(path)?.name ?? "");
    return meta?.manifestPath === path ? meta : undefined;
  }

  /** Reads one manifest anew, or for the first time. Nothing when there is none; whoever deletes files calls `remove`. */
  async refresh(path: string): Promise<Meta | undefined> {
    const { files } = this.#options;
    const refresh = ++this.#refreshes;
    // What is open already must hear of it before anybody edits what it said.
    if (!this.getByPath(path)) await parseAhead((await files.readFile(path)) ?? "");
    const known = this.getByPath(path);
    const take = known?.manifest.expectText();
    const text = await files.readFile(path);
    if (text === undefined || this.#wasRemoved(path, refresh)) return undefined;
    if (!known || !take) return this.add(path, text);
    take(text);
    return known;
  }

  /** Brings all of them in line with the files. When these can't be listed, everything stays. */
  async refreshAll(): Promise<void> {
    const refresh = (this.#newestList = ++this.#refreshes);
    const expected = new Map(
      [...this.#metas.$.peek().values()].map((meta) => [meta, meta.manifest.expectText()]),
    );
    const opened = await this.#openAhead();
    try {
      const listed = await this.#list(); // anew, since others may have changed them meanwhile
      if (refresh !== this.#newestList) return;
      const present = listed.filter(({ path }) => !this.#wasRemoved(path, refresh));
      const metas = present.map(({ path, text }) => {
        const known = this.getByPath(path);
        // One that came while the files were listed is newer than the list.
        if (known) expected.get(known)?.(text);
        return known ?? takeOpened(opened, path, text) ?? this.#create(path, text);
      });
      const late = [...this.#metas.$.peek().values()].filter((meta) => !expected.has(meta));
      this.#metas.replace([...metas, ...late].map((meta) => [meta.manifestName, meta]));
    } finally {
      for (const meta of opened.values()) meta.dispose();
    }
  }

  /** The texts of manifests that aren't open here. */
  async readUnopened(): Promise<readonly string[]> {
    const listed = await this.#list();
    return listed.filter(({ path }) => !this.getByPath(path)).map(({ text }) => text);
  }

  /** Takes a manifest in that has just been written. */
  add(path: string, text: string): Meta {
    const known = this.getByPath(path);
    if (known) {
      known.manifest.expectText()(text);
      return known;
    }
    const meta = this.#create(path, text);
    this.#removedDuring.delete(meta.manifestName);
    this.#metas.set(meta.manifestName, meta);
    return meta;
  }

  /** Forgets a manifest whose files are gone. */
  remove(name: string): void {
    this.#removedDuring.set(name, this.#refreshes);
    this.#metas.delete(name);
  }

  dispose(): void {
    this.#metas.dispose();
  }

  #wasRemoved(path: string, refresh: number): boolean {
    return (this.#removedDuring.get(parseManifestPath(path)?.name ?? "") ?? 0) >= refresh;
  }

  #list(): Promise<readonly ListedManifest[]> {
    const { files, packageDir, type } = this.#options;
    return files.listManifests(manifestFolder(packageDir, type), type);
  }

  /** Opens what isn't open yet, by and by: a project may hold thousands of files, and so may its packages. They are the caller's. */
  async #openAhead(): Promise<Map<string, Meta>> {
    const opened = new Map<string, Meta>();
    let since = performance.now();
    for (const { path, text } of await this.#list()) {
      if (this.getByPath(path)) continue;
      await parseAhead(text);
      opened.set(path, this.#create(path, text));
      if (performance.now() - since < busyMs) continue;
      await sleep(0);
      since = performance.now();
    }
    return opened;
  }

  #create(path: string, text: string): Meta {
    const { type, editable, createMeta, onDidEdit } = this.#options;
    const manifest = createManifest(type, path, text, editable);
    manifest.onDidEdit(() => onDidEdit(manifest));
    return createMeta(manifest);
  }
}

/** Hands a manifest over that was opened ahead. It says what its file says now. */
function takeOpened<Meta extends { readonly manifest: LiveFile }>(
  opened: Map<string, Meta>,
  path: string,
  text: string,
): Meta | undefined {
  const meta = opened.get(path);
  opened.delete(path);
  meta?.manifest.expectText()(text);
  return meta;
}
