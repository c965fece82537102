import { randomUUID } from "node:crypto";
import fs from "node:fs";
import { rm } from "node:fs/promises";
import path from "node:path";
import type { ShellApp } from "../shell/shell";
import { rewriteDatabase } from "./rewrite-database";

/**
 * Sites in answers write beside the pages, each in a place of its own that it never finds again: behind "/^" its address ends
 * with the number of that place.
 */
const isOfPages = (key: string) => !/^(?:META:|METAACCESS:|_)https?:\/\/[^\0]*\/\^/.test(key);
/** In bytes. The pages' own storage never comes near. */
const mostStored = 100_000_000;

/**
 * What the browser still has on the disk of users who have signed out: answers in its cache, and in its databases what the pages
 * have deleted there. Nobody can remove all of that while the browser runs, so it goes before the next start.
 */
export class Traces {
  readonly #userData: string;
  readonly #browserData: string;
  /** Is there when nobody has signed out since the last removal. Earlier versions have removed nothing, and didn't write it. */
  readonly #removed: string;

  constructor({ userDataPath, browserDataPath }: Pick<ShellApp, "userDataPath" | "browserDataPath">) {
    this.#userData = userDataPath;
    this.#browserData = browserDataPath;
    this.#removed = path.join(userDataPath, "traces-removed");
  }

  removeAtNextStart(): void {
    fs.rmSync(this.#removed, { force: true });
  }

  /** Call it before the shell is ready. All that the pages have stored and not deleted stays, whoever it belongs to. */
  remove(): void {
    this.#removeStorageOfSites();
    try {
      const local = path.join(this.#browserData, "Local Storage/leveldb");
      if (fs.existsSync(this.#removed) && sizeOf(local) <= mostStored) return;
      fs.rmSync(path.join(this.#browserData, "Cache"), { recursive: true, force: true });
      for (const folder of this.#databases()) rewriteDatabase(folder, isOfPages);
      fs.mkdirSync(this.#userData, { recursive: true });
      fs.writeFileSync(this.#removed, "");
    } catch (error) {
      console.warn("[traces] something of a former user stays until the next start", error);
    }
  }

  /**
   * Each site in an answer may store gigabytes here, which it never finds again. What the pages keep lies elsewhere, but for what
   * ends with their window.
   */
  #removeStorageOfSites(): void {
    const place = path.join(this.#browserData, "WebStorage");
    const windows = path.join(this.#browserData, "Session Storage");
    const aside = path.join(this.#browserData, "Storage to remove");
    const warn = (error: unknown) =>
      console.warn("[traces] what sites have stored stays until the next start", error);
    try {
      const sites = fs.existsSync(place) ? fs.readdirSync(place).filter((name) => /^\d+$/.test(name)) : [];
      const places = [...sites.map((name) => path.join(place, name)), windows].filter(fs.existsSync);
      if (places.length > 0) fs.mkdirSync(aside, { recursive: true });
      for (const each of places) fs.renameSync(each, path.join(aside, randomUUID()));
    } catch (error) {
      warn(error);
    }
    // It can be millions of files, and the window doesn't wait for that.
    rm(aside, { recursive: true, force: true }).catch(warn);
  }

  #databases(): readonly string[] {
    return ["Local Storage", "IndexedDB"]
      .map((name) => path.join(this.#browserData, name))
      .filter((place) => fs.existsSync(place))
      .flatMap((place) => fs.readdirSync(place).map((name) => path.join(place, name)))
      .filter((folder) => fs.existsSync(path.join(folder, "CURRENT")));
  }
}

function sizeOf(folder: string): number {
  if (!fs.existsSync(folder)) return 0;
  const sizes = fs.readdirSync(folder).map((name) => fs.statSync(path.join(folder, name)).size);
  return sizes.reduce((sum, size) => sum + size, 0);
}
