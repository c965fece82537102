import { isRecord } from "#/base/is-record";
import { fieldsOf } from "#/base/read-fields";

type Layout = Readonly<Record<string, unknown>>;

const shelves = ["nodes", "pseudoNodes"] as const;

/**
 * Gives a layout the places that only the other one has from people. A node that nobody has placed is put into a row, and
 * stored there with the next change of the layout.
 */
export function withChosenPlaces(layout: Layout, other: Layout, base: Layout): Layout {
  const changed = shelves.flatMap((shelf) => {
    const [own, others, former] = [layout, other, base].map((each) => fieldsOf(each[shelf])) as Three;
    const isMeant = (id: string) =>
      !placeOf(former[id]) && standsInRow(own, id) && placeOf(others[id]) && !standsInRow(others, id);
    const ids = Object.keys(own).filter(isMeant);
    if (ids.length === 0) return [];
    const placed = ids.map((id) => [id, { ...fieldsOf(own[id]), rfNode: fieldsOf(others[id])["rfNode"] }]);
    return [[shelf, { ...own, ...Object.fromEntries(placed) }]];
  });
  return changed.length > 0 ? { ...layout, ...Object.fromEntries(changed) } : layout;
}

type Three = [Layout, Layout, Layout];

/** Beside another node, to its right, or at a round place, as the first ones do: others may have been moved since. */
function standsInRow(nodes: Layout, id: string): boolean {
  const { x, y } = placeOf(nodes[id]) ?? {};
  if (Number(x) % 50 === 0 && Number(y) % 50 === 0) return true;
  return Object.values(nodes).some((node) => {
    const place = placeOf(node);
    return place?.["y"] === y && Number(place?.["x"]) < Number(x);
  });
}

function placeOf(node: unknown): Layout | undefined {
  const { position } = fieldsOf(fieldsOf(node)["rfNode"]);
  return isRecord(position) ? position : undefined;
}
