import { literalPattern } from "#/base/literal-pattern";
import { posixPath } from "#/base/posix-path";
import type { ContainerMountPoint } from "../data/transport/method-results";

/**
 * Tools work in a container that sees folders of the user's machine under other names. This puts the user's own names
 * into what the assistant says.
 */
export function createPathTranslator(
  mountPoints: readonly Pick<ContainerMountPoint, "hostPath" | "containerPath">[],
): (text: string) => string {
  const renamed = mountPoints.filter(({ containerPath, hostPath }) => containerPath !== hostPath);
  const hostPaths = new Map(
    renamed.map(({ containerPath, hostPath }) => [posixPath.resolve(containerPath), withoutEnd(hostPath)]),
  );
  // The longest first: a folder may lie within another.
  const folders = [...hostPaths.keys()].toSorted((a, b) => b.length - a.length);
  const names = folders.map(literalPattern);
  // A folder "a" says nothing of "a-b" or "a.txt", and whoever follows an address tells what stands in it.
  const pattern = new RegExp(`https?:[\\x21-\\x7E]*|(?:${names.join("|")})(?![\\w-]|\\.\\w)`, "g");
  return (text) =>
    folders.length > 0 && text.includes("/zavik-driver/")
      ? text.replaceAll(pattern, (folder) => hostPaths.get(folder) || folder)
      : text;
}

function withoutEnd(path: string): string {
  return path.replace(/[\\/]+$/, "");
}
