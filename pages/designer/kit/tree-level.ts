/**
 * Where one of several rows below the same parent stands: the line of their level goes on where others follow it. Rows
 * without a parent have no lines.
 */
export function siblingLevel(level: string, isLast: boolean): string {
  return level && level.slice(0, -1) + (isLast ? " " : "|");
}
