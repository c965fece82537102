/** Operations on paths with "/" between segments, read from the working directory "/". */
export const posixPath = Object.freeze({
  basename,
  dirname,
  extname,
  isAbsolute,
  isParent: isPathInside,
  join,
  normalize,
  relative,
  resolve,
});

/**
 * Tells whether a name or path from outside stays below a folder once its "." and ".." are followed. Ask this before
 * such a name becomes a path: `isPathInside` only compares texts.
 */
export function staysInside(path: string, folder: string): boolean {
  return isPathInside(resolve(folder, path), resolve(folder));
}

/** Tells whether `parent` is a proper ancestor of a path that is known to be normalised. */
export function isPathInside(path: string | undefined, parent: string | undefined): boolean {
  if (!path || !parent || path === parent) return false;
  return path.startsWith(parent.endsWith("/") ? parent : `${parent}/`);
}

export function splitPathSegments(path: string): string[] {
  return path.split("/").filter((segment) => segment !== "");
}

/** The last segment, without `extension` when that ends it. */
function basename(path: string, extension?: string): string {
  if (extension !== undefined) requireText("ext", extension);
  requireText("path", path);
  const { name, start } = lastSegment(path);
  if (!extension || extension.length > path.length) return name;
  if (extension === path) return "";
  // An extension that reaches beyond the name takes nothing away, and then trailing separators stay too.
  if (!name || (extension.length > name.length && extension.endsWith(name))) return path.slice(start);
  return name !== extension && name.endsWith(extension) ? name.slice(0, -extension.length) : name;
}

/** What stands before the last segment; separators inside it stay as they are. */
function dirname(path: string): string {
  requireText("path", path);
  const end = lastSegment(path).start - 1;
  if (end < 1) return path.startsWith("/") ? "/" : ".";
  return end === 1 && path.startsWith("/") ? "//" : path.slice(0, end);
}

/** The extension of the last segment with its dot. A leading dot begins a name, not an extension. */
function extname(path: string): string {
  requireText("path", path);
  const { name } = lastSegment(path);
  const dot = name.lastIndexOf(".");
  return dot <= 0 || name === ".." ? "" : name.slice(dot);
}

function isAbsolute(path: string): boolean {
  requireText("path", path);
  return path.startsWith("/");
}

function join(...paths: string[]): string {
  for (const path of paths) requireText("path", path);
  return normalize(paths.filter((path) => path !== "").join("/"));
}

function normalize(path: string): string {
  requireText("path", path);
  const absolute = path.startsWith("/");
  const folded = fold(path, !absolute);
  if (!folded) return absolute ? "/" : path.endsWith("/") ? "./" : ".";
  return `${absolute ? "/" : ""}${folded}${path.endsWith("/") ? "/" : ""}`;
}

/** The path that leads from one to the other. */
function relative(from: string, to: string): string {
  requireText("from", from);
  requireText("to", to);
  const start = splitPathSegments(resolve(from));
  const end = splitPathSegments(resolve(to));
  const parting = start.findIndex((segment, index) => segment !== end[index]);
  const common = parting < 0 ? start.length : parting;
  return [...start.slice(common).fill(".."), ...end.slice(common)].join("/");
}

/** The absolute path that the arguments name: each is read from the one before it, and only from the last absolute one on. */
function resolve(...paths: string[]): string {
  let collected = "";
  for (let position = paths.length - 1; position >= 0 && !collected.startsWith("/"); position--) {
    const path = paths[position]!;
    requireText(`paths[${position}]`, path);
    if (path) collected = `${path}/${collected}`;
  }
  return `/${fold(collected, false)}`;
}

/** Drops "." and empty segments and lets ".." take the segment before it away. */
function fold(path: string, allowAboveRoot: boolean): string {
  const kept: string[] = [];
  for (const segment of path.split("/")) {
    if (segment === "" || segment === ".") continue;
    if (segment !== "..") kept.push(segment);
    else if (kept.length > 0 && kept.at(-1) !== "..") kept.pop();
    else if (allowAboveRoot) kept.push("..");
  }
  return kept.join("/");
}

function lastSegment(path: string): { readonly name: string; readonly start: number } {
  let end = path.length;
  while (path[end - 1] === "/") end--;
  const start = end === 0 ? 0 : path.lastIndexOf("/", end - 1) + 1;
  return { name: path.slice(start, end), start };
}

function requireText(name: string, value: unknown): void {
  if (typeof value !== "string") throw new TypeError(`The argument "${name}" must be a text`);
}
