import type { Plugin } from "vite";
// Node itself reads this file, and wants the name's ending.
import { choiceOf, type IconChoice, type IconSetFile, type IconSetMetadata } from "./icon-set.ts";

/** How much of a set loads at once, in characters. */
const pieceSize = 32_000;

interface PublishedSet {
  readonly icons: IconSetFile;
  readonly metadata: IconSetMetadata;
  readonly chars: Readonly<Record<string, string>>;
}

/**
 * Lets pages load a published set piece by piece, by queries to its module: "?choice" is what one can choose from,
 * "?pieces" tells where each icon is and loads it. One icon would otherwise cost the whole set, up to 10 MB.
 */
export function cutIconSets(): Plugin {
  const sets = new Map<string, ReturnType<typeof readSet>>();
  return {
    name: "cut-icon-sets",
    load: {
      filter: { id: /@iconify-json\/[\w-]+\/index\.mjs\?(choice|pieces|piece=\d+)$/ },
      async handler(id) {
        const [module = "", query = ""] = id.split("?");
        const [name] = /@iconify-json\/[\w-]+/.exec(module)!;
        if (!sets.has(name)) sets.set(name, readSet(name));
        const { choice, pieces } = await sets.get(name)!;
        if (query === "choice") return `export default ${literal(choice)}`;
        if (query !== "pieces") return `export default ${literal(pieces[Number(query.slice(6))])}`;
        const loaders = pieces.map(
          (_, index) => `() => import(${JSON.stringify(`${module}?piece=${index}`)})`,
        );
        const names = JSON.stringify(pieces.map(namesOf));
        return `export const names = ${names}; export const load = [${loaders.join()}];`;
      },
    },
  };
}

async function readSet(packageName: string) {
  const { default: set } = (await import(`${packageName}/index.js`)) as { default: PublishedSet };
  const choice = choiceOf(set.icons, set.metadata);
  const offered = new Set(choice.names);
  const chars = Object.fromEntries(Object.entries(set.chars).filter(([, name]) => offered.has(name)));
  return { choice: { ...choice, chars }, pieces: cutIconSet(set.icons, choice) };
}

/** Icons that the picker shows side by side come in the same piece. */
function cutIconSet(set: IconSetFile, { categories }: IconChoice): IconSetFile[] {
  const { icons, aliases = {}, width, height } = set;
  const pieces: Record<string, IconSetFile["icons"][string]>[] = [];
  let room = 0;
  for (const name of new Set([...categories.flatMap(({ names }) => names), ...Object.keys(icons)])) {
    if (room <= 0) {
      pieces.push({});
      room = pieceSize;
    }
    pieces.at(-1)![name] = icons[name]!;
    room -= icons[name]!.body.length;
  }
  return pieces.map((own) => ({
    width,
    height,
    icons: own,
    aliases: Object.fromEntries(Object.entries(aliases).filter(([, { parent }]) => parent in own)),
  }));
}

/** One text takes a tenth of the memory that a thousand names do. */
const namesOf = ({ icons, aliases }: IconSetFile) => ` ${Object.keys({ ...icons, ...aliases }).join(" ")} `;

/** Parsing JSON is quicker than running a long object literal. */
const literal = (value: unknown) => `JSON.parse(${JSON.stringify(JSON.stringify(value))})`;
