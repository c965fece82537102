import type { Texts } from "./join/join-files";
import { likeness } from "./join/likeness";

interface RenamedFolder {
  readonly from: string;
  readonly to: string;
}

/** The folder around a file that is called otherwise by now, as somebody has renamed its flow or block. */
export function findRenamedFolder(path: string, text: string, texts: Texts): RenamedFolder | undefined {
  const keys = path.split("/");
  let best: RenamedFolder | undefined;
  let most = 0.5;
  for (const [own, present] of texts) {
    const others = own.split("/");
    const depth = keys.findIndex((key, index) => key !== others[index]) + 1;
    const isSameFile = depth < keys.length && keys.slice(depth).join("/") === others.slice(depth).join("/");
    const look = isSameFile ? likeness(text, present, undefined, Math.min) : 0;
    if (look <= most) continue;
    best = { from: keys.slice(0, depth).join("/"), to: others.slice(0, depth).join("/") };
    most = look;
  }
  return best;
}
