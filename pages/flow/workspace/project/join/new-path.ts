import { isPathInside } from "#/base/posix-path";
import type { JoinedFiles } from "./join-files";

/** Where a file lies after files and folders were moved; its own path when it was none of them. */
export function newPathOf(path: string, moved: JoinedFiles["moved"]): string {
  const place = moved.find(({ from }) => path === from || isPathInside(path, from));
  return place ? place.to + path.slice(place.from.length) : path;
}
