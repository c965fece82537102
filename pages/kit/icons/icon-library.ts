import { CachedLoader } from "#/base/cached-loader";
import { noop } from "#/base/noop";
import { deployment } from "#/pages/client/deployment";
import { builtInIcons } from "./built-in-icons";
import type { Icon } from "./icon-data";
import { findInSet, type IconChoice, type IconSetFile } from "./icon-set";

/** What one can choose from a published set that comes with the program. */
export interface IconSet extends IconChoice {
  /** The icons of emojis, by the hexadecimal numbers of their characters. */
  readonly chars: Readonly<Record<string, string>>;
}

/** Where the icons of a set are. */
interface IconPieces {
  /** The names of the icons in each piece, between spaces. */
  readonly names: readonly string[];
  readonly load: readonly (() => Promise<{ readonly default: IconSetFile }>)[];
}

const folder = "../../../node_modules/@iconify-json";

const source = {
  choices: import.meta.glob<IconSet>(
    "../../../node_modules/@iconify-json/{carbon,fa6-solid,simple-icons,twemoji}/index.mjs",
    { query: "?choice", import: "default" },
  ),
  pieces: import.meta.glob<IconPieces>(
    "../../../node_modules/@iconify-json/{carbon,fa6-solid,simple-icons,twemoji}/index.mjs",
    { query: "?pieces" },
  ),
  fetch: (url: string) => fetch(url),
  clean: async (body: string) => (await import("./clean-drawing")).cleanDrawing(body),
};

/** Finds icons: first among those that are always there, then in the sets of the program, then at the look-up service. */
export class IconLibrary {
  /** Each is loaded once, when somebody wants to choose from it. */
  readonly sets = new CachedLoader((name: string) => this.#source.choices[fileOf(name)]!());

  readonly #source: typeof source;
  readonly #sets = new CachedLoader((name: string) => this.#source.pieces[fileOf(name)]!());
  readonly #pieces = new CachedLoader(async (load: IconPieces["load"][number]) => (await load()).default);
  readonly #lookedUp = new CachedLoader((key: string) => this.#lookUp(key));

  constructor(own: Partial<typeof source> = {}) {
    this.#source = { ...source, ...own };
  }

  hasSet(name: string): boolean {
    return fileOf(name) in this.#source.choices;
  }

  /** The icon, if it is at hand. */
  peek(collection: string, name: string): Icon | undefined {
    const key = `${collection}:${name}`;
    const set = this.#sets.peek(collection);
    const load = set && loaderOf(set, name);
    const piece = load && this.#pieces.peek(load);
    return builtInIcons[key] ?? (piece && findInSet(piece, name)) ?? this.#lookedUp.peek(key);
  }

  /** Fails when nobody has the icon, or when the service can't be asked. */
  async find(collection: string, name: string): Promise<Icon> {
    // A set that doesn't load is no reason to show nothing.
    if (this.hasSet(collection)) await this.#loadPiece(collection, name).catch(noop);
    return this.peek(collection, name) ?? this.#lookedUp.get(`${collection}:${name}`);
  }

  async #loadPiece(collection: string, name: string): Promise<void> {
    const load = loaderOf(await this.#sets.get(collection), name);
    if (load) await this.#pieces.get(load);
  }

  async #lookUp(key: string): Promise<Icon> {
    const [collection = "", name = ""] = key.split(":");
    const query = new URLSearchParams({ icons: name });
    const url = `${deployment().iconLookupURL}/${encodeURIComponent(collection)}.json?${query}`;
    const response = await this.#source.fetch(url);
    const failure = (status: number) =>
      new Error(`Failed to fetch ${key}: ${response.statusText}. Status: ${status}`);
    if (!response.ok) throw failure(response.status);
    const answer = (await response.json()) as IconSetFile | number;
    // In this way the service says that it doesn't know the whole set.
    if (typeof answer === "number") throw failure(answer);
    const icon = findInSet(answer, name);
    if (!icon) throw new Error(`There is no icon ${key}`);
    return { ...icon, body: await this.#source.clean(icon.body) };
  }
}

const fileOf = (set: string) => `${folder}/${set}/index.mjs`;

/** Loads the piece that holds an icon. */
function loaderOf({ names, load }: IconPieces, name: string): IconPieces["load"][number] | undefined {
  return load[names.findIndex((each) => each.includes(` ${name} `))];
}

export const iconLibrary = new IconLibrary();
