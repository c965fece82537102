/*
 * Serves icons out of JSON files in installed packages. A request names a collection and a list of
 * icons; the collection is read once, kept in memory for the life of the service, and then reduced
 * to the icons asked for.
 */
import { readFile } from "node:fs/promises";
import { createRequire } from "node:module";
import { createRoutes } from "./http/routes";
import type { CloudService } from "./service";

interface IconSet {
  readonly icons: Record<string, object>;
  readonly aliases?: Record<string, { readonly parent: string }>;
  readonly width?: number;
  readonly height?: number;
}

/**
 * An ES module has no `require` of its own; this one finds packages as seen from this module.
 */
const { resolve } = createRequire(import.meta.url);

/** Answers icons of the sets that are installed with the project. */
export function createIconService(): CloudService {
  // Holds promises, not finished sets, so that simultaneous requests share one read. A failed load
  // stays here too, as undefined.
  const sets = new Map<string, Promise<IconSet | undefined>>();

  const load = async (collection: string): Promise<IconSet | undefined> => {
    // The name becomes part of a module path, so one with a slash or a dot ends here.
    if (!/^[a-z0-9-]+$/.test(collection)) return undefined;
    try {
      return JSON.parse(await readFile(resolve(`@iconify-json/${collection}/icons.json`), "utf8")) as IconSet;
    } catch {
      return undefined; // not installed
    }
  };

  return createRoutes("icons", {
    "GET /:collection.json": async ({ query }, collection) => {
      if (!sets.has(collection)) sets.set(collection, load(collection));
      const set = await sets.get(collection);
      if (!set) return { json: 404 }; // so that the sender can tell it from a missing icon
      const names = (query.get("icons") ?? "").split(",");
      const icons = names.flatMap((name) => {
        // An alias gives its parent's icon under the name that was asked for. `Object.hasOwn`
        // keeps names such as "constructor" from finding inherited members; unknown names drop out
        // of the answer.
        const alias = set.aliases && Object.hasOwn(set.aliases, name) ? set.aliases[name]!.parent : name;
        return Object.hasOwn(set.icons, alias) ? [[name, set.icons[alias]]] : [];
      });
      const { width, height } = set;
      return { json: { prefix: collection, icons: Object.fromEntries(icons), width, height } };
    },
  });
}
