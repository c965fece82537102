/** What the folder of a mounted disk may be called inside the container. */
export const containerNamePattern = /^[a-z0-9][a-z0-9._-]{0,214}$/;

/** The name to propose for a folder of the user's machine: its own, in small letters. */
export function containerNameFromHostPath(path: string): string {
  return path.slice(Math.max(path.lastIndexOf("/"), path.lastIndexOf("\\")) + 1).toLowerCase();
}
