import { CachedLoader } from "#/base/cached-loader";
import { deployment } from "#/pages/client/deployment";
import { builtInIcons } from "./built-in-icons";
import type { Icon } from "./icon-data";
import { choiceOf, findInSet, type IconChoice, type IconSetFile, type IconSetMetadata } from "./icon-set";

/** A published set that comes with the program. */
export interface IconSet extends IconChoice {
  readonly file: IconSetFile;
  /** The icons of emojis, by the hexadecimal numbers of their characters. */
  readonly chars: Readonly<Record<string, string>>;
}

const folder = "../../../node_modules/@iconify-json";

const source = {
  files: import.meta.glob(
    "../../../node_modules/@iconify-json/{carbon,fa6-solid,simple-icons,twemoji}/{icons,chars,metadata}.json",
    { import: "default" },
  ),
  fetch: (url: string) => fetch(url),
  clean: async (body: string) => (await import("./clean-drawing")).cleanDrawing(body),
};

/** Finds icons: first among those that are always there, then in the sets of the program, then at the look-up service. */
export class IconLibrary {
  /** Each is loaded once, when somebody wants to see it. */
  readonly sets = new CachedLoader((name: string) => this.#readSet(name));

  readonly #source: typeof source;
  readonly #lookedUp = new CachedLoader((key: string) => this.#lookUp(key));

  constructor(own: typeof source = source) {
    this.#source = own;
  }

  hasSet(name: string): boolean {
    return `${folder}/${name}/icons.json` in this.#source.files;
  }

  /** The icon, if it is at hand. */
  peek(collection: string, name: string): Icon | undefined {
    const key = `${collection}:${name}`;
    const set = this.sets.peek(collection);
    return builtInIcons[key] ?? (set && findInSet(set.file, name)) ?? this.#lookedUp.peek(key);
  }

  /** Fails when nobody has the icon, or when the service can't be asked. */
  async find(collection: string, name: string): Promise<Icon> {
    // A set that doesn't load is no reason to show nothing.
    if (this.hasSet(collection)) await this.sets.get(collection).catch(() => {});
    return this.peek(collection, name) ?? this.#lookedUp.get(`${collection}:${name}`);
  }

  async #readSet(name: string): Promise<IconSet> {
    const read = (file: string) => this.#source.files[`${folder}/${name}/${file}.json`]!();
    const loaded = await Promise.all(["icons", "chars", "metadata"].map(read));
    const [file, chars, metadata] = loaded as [IconSetFile, IconSet["chars"], IconSetMetadata];
    return { file, chars, ...choiceOf(file, metadata) };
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

export const iconLibrary = new IconLibrary();
