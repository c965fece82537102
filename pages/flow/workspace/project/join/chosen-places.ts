import { equalData } from "#/base/equality";
import { groupBy } from "#/base/group-by";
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
    const layouts = [layout, other, base].map((each) => fieldsOf(each[shelf]));
    const [own, others, former] = layouts as [Layout, Layout, Layout];
    let rows: readonly Rows[] | undefined;
    const isChosen = (nodes: Layout, id: string) => {
      const place = placeOf(nodes[id]);
      return place !== undefined && !standsInRow(place, id, (rows ??= layouts.map(rowsOf)));
    };
    const isMeant = (id: string) => {
      const [place, wanted, before] = layouts.map((nodes) => placeOf(nodes[id]));
      // Hardly any: only these need a look at all others.
      if (!wanted || equalData(place, wanted) || equalData(wanted, before)) return false;
      return isChosen(others, id) && !isChosen(own, id) && !isChosen(former, id);
    };
    const ids = Object.keys(own).filter(isMeant);
    if (ids.length === 0) return [];
    const placed = ids.map((id) => [id, { ...fieldsOf(own[id]), rfNode: fieldsOf(others[id])["rfNode"] }]);
    return [[shelf, { ...own, ...Object.fromEntries(placed) }]];
  });
  return changed.length > 0 ? { ...layout, ...Object.fromEntries(changed) } : layout;
}

type Rows = ReturnType<typeof rowsOf>;

/** Where nodes stand from left to right, by their height. */
function rowsOf(nodes: Layout) {
  const placed = Object.entries(nodes).flatMap(([id, node]) => {
    const place = placeOf(node);
    return place ? { id, x: Number(place["x"]), y: place["y"] } : [];
  });
  return groupBy(
    placed.toSorted((a, b) => a.x - b.x),
    ({ y }) => y,
  );
}

/** To the right of a node, wherever that stands by now, or in the row that begins where the first one goes. */
function standsInRow({ x, y }: Layout, id: string, layouts: readonly Rows[]): boolean {
  if (y === 0 && Number(x) >= 0) return true;
  return layouts.some((rows) => {
    const first = rows.get(y)?.find((node) => node.id !== id);
    return first !== undefined && first.x < Number(x);
  });
}

function placeOf(node: unknown): Layout | undefined {
  const { position } = fieldsOf(fieldsOf(node)["rfNode"]);
  return isRecord(position) ? position : undefined;
}
