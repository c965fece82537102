import { isPathInside, posixPath, staysInside } from "#/base/posix-path";
import { decodeUrlText } from "#/base/url-path";

// Where things lie in the container that serves a web workspace.

/** Holds the open package. */
const WORKSPACE_ROOT = "/app/workspace";

/** Holds all that runs can reach of the user's files. */
const USER_FILES_ROOT = "/zavik-driver";

/** The user's cloud files. */
export const USER_STORAGE_PATH = `${USER_FILES_ROOT}/zavik-storage`;

/** The same, where a run finds the folders that people name, and leaves what it writes. */
export const CLOUD_STORAGE_PATH = `${USER_FILES_ROOT}/cloud-storage`;

export const PACKAGE_STORE_PATHS = {
  local: "/root/.zavik-studio/local-package-store",
  registry: "/root/.zavik-studio/registry-package-store",
} as const;

/** Fails when the path would leave the workspace. */
export function workspacePath(...segments: string[]): string {
  return joinInside(WORKSPACE_ROOT, segments);
}

/** Fails when the package's name or the path would leave their folders. */
export function registryPackagePath(packageName: string, ...segments: string[]): string {
  const { registry } = PACKAGE_STORE_PATHS;
  if (!staysInside(packageName, registry)) throw new Error(`"${packageName}" is no package name`);
  return joinInside(posixPath.join(registry, packageName), segments);
}

/** Tells whether a path names one of the user's cloud files, or a folder that stands for its files. */
export function isCloudFilePath(path: unknown): path is string {
  return typeof path === "string" && path.startsWith(`${USER_STORAGE_PATH}/`);
}

/**
 * Tells whether a value from outside names files of the user: as runs get links for them, or by any other way that leads
 * there.
 */
export function namesUserFile(value: unknown): boolean {
  if (typeof value !== "string") {
    return typeof value === "object" && value !== null && Object.values(value).some(namesUserFile);
  }
  const text = decodeUrlText(value.trim().replace(/^file:(\/\/[^/]*)?/i, ""));
  const path = `${posixPath.resolve(text)}/`;
  // There are links to the root of all files, such as one in "/proc".
  const leadsThere = text.startsWith("/") && path.includes(`${USER_FILES_ROOT}/`);
  return leadsThere || path.startsWith(`${USER_FILES_ROOT}/`) || isCloudFilePath(value);
}

function joinInside(folder: string, segments: readonly string[]): string {
  const path = posixPath.join(folder, ...segments);
  if (path === folder || isPathInside(path, folder)) return path;
  throw new Error(`"${segments.join("/")}" leads out of ${folder}`);
}
