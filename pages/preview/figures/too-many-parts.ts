import { fieldsOf, listOf } from "#/base/read-fields";
import type { FigureSpec } from "#/contracts/chat-data/figure";

/** Traces, frames, notes and the like, each an object with a look of its own. Points are cheap: a trace may have millions. */
const mostParts = 20_000;
const mostCells = 200_000;

/** Tells whether a chart has so many parts that nobody could read it, and that the page would stop to prepare them. */
export function hasTooManyParts({ figure: { data, layout, frames } }: FigureSpec): boolean {
  const moving = listOf(frames).map((frame) => listOf(fieldsOf(frame)["data"]));
  const looks = Object.values(fieldsOf(layout)); // axes and maps have names of their own
  const lists = [data, listOf(frames), ...moving, looks, ...looks.map(listOf)];
  if (sumOf(lists) > mostParts) return true;
  return [data, ...moving].some((traces) => traces.some((trace) => cellsOf(fieldsOf(trace)) > mostCells));
}

/** The renderer makes each column as long as the longest. */
function cellsOf({ type, cells }: Readonly<Record<string, unknown>>): number {
  if (type !== "table") return 0;
  const columns = listOf(fieldsOf(cells)["values"]).map(listOf);
  return columns.length * columns.reduce((most, { length }) => Math.max(most, length), 0);
}

const sumOf = (lists: readonly (readonly unknown[])[]) => lists.reduce((sum, { length }) => sum + length, 0);
