import { nextName } from "#/base/free-name";
import { isPathInside, posixPath } from "#/base/posix-path";
import { type NamedManifestType, parseManifestPath } from "../../../model/identifiers";
import { renameHandles } from "./handle-links";
import { changedHandleLists, handles } from "./handles";
import type { MovedFolder } from "./join-files";
import { comments, folders, type Namespace, nodes, scripts, translations } from "./namespaces";
import { newPathOf } from "./new-path";
import type { ProjectReader } from "./project-reader";
import { isTable } from "./rename-things";
import { type NameRules, type Renames, settleNames, sideNames, type Sides } from "./settle-names";
import { usersOf } from "./users-of";

type Files = Map<string, string>;

/** Gives all that is in the three states of a project such names that the same is called the same, and nothing else is. */
export class ProjectNames {
  /** Nodes of ours that have another id than the page knows. */
  readonly renamed: { readonly manifestPath: string; readonly from: string; readonly to: string }[] = [];
  /** Scripts, and folders of flows and blocks, of ours that lie elsewhere than the page knows. */
  readonly moved: { readonly from: string; readonly to: string }[] = [];

  readonly #sides: Sides<Files>;
  readonly #prefer: NameRules<unknown>["prefer"];
  readonly #reader: ProjectReader;
  readonly #known: readonly MovedFolder[];

  constructor(
    sides: Sides<Files>,
    prefer: NameRules<unknown>["prefer"],
    reader: ProjectReader,
    known: readonly MovedFolder[] = [],
  ) {
    this.#sides = sides;
    this.#prefer = prefer;
    this.#reader = reader;
    this.#known = known;
  }

  settle(): void {
    for (const type of ["flow", "task", "subflow"] as const) this.#settleFolders(type);
    this.#settleNodes(this.#changedManifests("flow", "task", "subflow"));
    // Whose a new slotflow is shows in the nodes that name it, and these may stand in slotflows themselves.
    while (this.#settleFolders("slotflow"));
    this.#settleNodes(this.#changedManifests("slotflow"));
    const withScripts = this.#foldersWithScripts();
    for (const path of this.#changedManifests("flow", "subflow", "slotflow")) {
      if (!withScripts.has(posixPath.dirname(path))) continue;
      for (const [from, to] of this.#settle(scripts(path, this.#haveSameUsers))) {
        this.moved.push({ from: this.#formerPath(from), to });
      }
    }
    if (this.#changedPaths().some(isTable)) this.#settle(translations(this.#haveSameUsers));
  }

  #settleFolders(type: NamedManifestType): boolean {
    const places = [...this.#sides.ours.keys()].map((path) => [path, parseManifestPath(path)] as const);
    const found = folders(type, this.#sides.base, this.#reader, this.#haveSameUsers);
    const isRenamed = (from: string, to: string) => from !== to && newPathOf(from, this.#known) === to;
    const likeness: NonNullable<typeof found.likeness> = (gone, come, edited) =>
      isRenamed(gone.path, come.path) ? 2 : found.likeness!(gone, come, edited);
    const names = this.#settle({ ...found, likeness });
    for (const [path, place] of places) {
      const name = place?.type === type ? names.get(place.name) : undefined;
      const from = posixPath.dirname(path);
      if (name) this.moved.push({ from, to: posixPath.join(posixPath.dirname(from), name) });
    }
    return names.size > 0;
  }

  #settleNodes(manifestPaths: readonly string[]): void {
    for (const manifestPath of manifestPaths) {
      const cameBack = !this.#sides.base.has(manifestPath);
      const names = this.#settle(nodes(manifestPath, this.#reader, cameBack));
      for (const [from, to] of names) this.renamed.push({ manifestPath, from, to });
      this.#settle(comments(manifestPath, this.#reader));
    }
    this.#settleHandles(manifestPaths);
  }

  /** All at once: links to them may stand anywhere. */
  #settleHandles(manifestPaths: readonly string[]): void {
    const lists = manifestPaths.flatMap((path) => changedHandleLists(this.#sides, path, this.#reader));
    const settled = lists.map((list) => [list, this.#findNames(handles(list, this.#reader))] as const);
    for (const side of sideNames) {
      const renamed = settled.filter(([, names]) => names[side].size > 0);
      const names = new Map(renamed.map(([list, own]) => [list, own[side]]));
      if (names.size > 0) renameHandles(this.#sides[side], names, this.#reader);
    }
  }

  /** Few have any, and to look for those of one takes as long as the project is large. */
  #foldersWithScripts(): ReadonlySet<string> {
    const paths = Object.values(this.#sides).flatMap((files) => [...files.keys()]);
    return new Set(
      paths.flatMap((path) =>
        [...path.matchAll(/\/(?=scriptlets\/)/g)].map(({ index }) => path.slice(0, index)),
      ),
    );
  }

  /** Where the page knows something that lies in a folder with another name now. */
  #formerPath(path: string): string {
    const folder = this.moved.find(({ to }) => isPathInside(path, to));
    return folder ? folder.from + path.slice(folder.to.length) : path;
  }

  /** Answers the new names of what is ours. */
  #settle<Thing>(namespace: Namespace<Thing>): Renames {
    const names = this.#findNames(namespace);
    for (const side of sideNames) {
      if (names[side].size > 0) namespace.rename(this.#sides[side], names[side]);
    }
    return names.ours;
  }

  #findNames<Thing>({ read, ...rules }: Omit<Namespace<Thing>, "rename">): Sides<Renames> {
    const { base, ours, theirs } = this.#sides;
    const things = { base: read(base), ours: read(ours), theirs: read(theirs) };
    return settleNames(things, { ...rules, prefer: this.#prefer, next: nextName });
  }

  readonly #haveSameUsers = (name: string): boolean => {
    const { base, ours, theirs } = this.#sides;
    const own = usersOf(ours, base, name, this.#reader);
    const others = usersOf(theirs, base, name, this.#reader);
    return own.size === 0 || others.size === 0 || [...own].some((user) => others.has(user));
  };

  /** Those that somebody has changed since, and those whose layout or scripts they may have. */
  #changedManifests(...types: readonly NamedManifestType[]): readonly string[] {
    return this.#changedPaths().filter((path) =>
      types.includes(parseManifestPath(path)?.type as NamedManifestType),
    );
  }

  #changedPaths(): readonly string[] {
    const { base, ours, theirs } = this.#sides;
    return [...new Set([...ours.keys(), ...theirs.keys()])].filter(
      (path) => ours.get(path) !== base.get(path) || theirs.get(path) !== base.get(path),
    );
  }
}
