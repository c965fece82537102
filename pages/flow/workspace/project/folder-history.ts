import { folderIndex } from "#/base/folder-index";
import { posixPath } from "#/base/posix-path";
import { layoutPathOf, parseManifestPath } from "../../model/identifiers";
import {
  type FilesToJoin,
  type JoinedFiles,
  joinFiles,
  type MovedFolder,
  type Texts,
} from "./join/join-files";
import { newPathOf } from "./join/new-path";
import type { RemovedFolder } from "./join/removals";

interface KnownFolders {
  readonly renamed: readonly MovedFolder[];
  readonly removed: readonly RemovedFolder[];
}

/**
 * Joins files with what this page knows of their flows and blocks beyond the texts: which ones were renamed here, and which
 * ones somebody had removed while somebody else changed them.
 */
export class FolderHistory {
  #renamed: readonly MovedFolder[];
  #removed: readonly RemovedFolder[];

  /** Begins with nothing, or with what another one knows. */
  constructor({ renamed = [], removed = [] }: Partial<KnownFolders> = {}) {
    this.#renamed = renamed;
    this.#removed = removed;
  }

  get known(): KnownFolders {
    return { renamed: this.#renamed, removed: this.#removed };
  }

  /** The user gives a flow or block another name. However much changes in it then, it's the same one. */
  rename(from: string, to: string): void {
    const former = this.#renamed.filter((folder) => folder.from !== from);
    const followed = former.map((folder) => (folder.to === from ? { from: folder.from, to } : folder));
    this.#renamed = [...followed, { from, to }];
  }

  join(options: Omit<FilesToJoin, "renamed">): JoinedFiles {
    const { ours, theirs, prefer } = options;
    // Two who bring the same back have both begun from what it was.
    const common = this.#removed.filter(
      ({ manifestPath: path }) => !options.base.has(path) && ours.has(path) && theirs.has(path),
    );
    const base = new Map([...options.base, ...common.flatMap(({ before }) => [...before])]);
    const { removed, ...joined } = joinFiles({ ...options, base, renamed: this.#renamed });
    const files = this.#withPlaces(joined, prefer === "ours" ? ours : theirs);
    const isNews = (path: string) => removed.some(({ manifestPath }) => manifestPath === path);
    this.#removed = [...this.#removed.filter(({ manifestPath }) => !isNews(manifestPath)), ...removed];
    return { ...joined, files };
  }

  /** Nobody misses where nodes stood that are gone. When they come back, they stand where somebody had put them. */
  #withPlaces({ files, moved }: JoinedFiles, known: Texts): Texts {
    if (this.#removed.length === 0) return files;
    const former = new Set([...known.keys()].map((path) => newPathOf(path, moved)));
    const folders = [...files.keys()].flatMap((path) =>
      parseManifestPath(path) && !former.has(path) ? posixPath.dirname(path) : [],
    );
    if (folders.length === 0) return files;
    const paths = folders.flatMap(folderIndex(files.keys()));
    let back: Texts = new Map(paths.map((path) => [path, files.get(path)!]));
    this.#removed = this.#removed.filter(({ manifestPath, before, arranged }) => {
      if (!arranged || former.has(manifestPath)) return true;
      const joined = joinFiles({ base: before, ours: arranged, theirs: back, prefer: "theirs" });
      const path = newPathOf(manifestPath, joined.moved);
      const layout = joined.files.get(layoutPathOf(path));
      if (layout !== undefined && back.has(layoutPathOf(path)))
        back = new Map([...back, [layoutPathOf(path), layout]]);
      return !back.has(path);
    });
    return new Map([...files, ...back]);
  }
}
