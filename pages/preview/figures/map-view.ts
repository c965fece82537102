import { isRecord } from "#/base/is-record";
import { fieldsOf, listOf } from "#/base/read-fields";
import { plainText } from "#/base/read-options";
import type { Fields } from "./fields";
import { provinceBorders, showsProvinces } from "./province-map";

interface MapGround {
  readonly colour: string;
  /** For provinces of which a figure tells nothing. */
  readonly landColour: string;
  /** There is a service for base maps, such as streets. */
  readonly hasBaseMaps: boolean;
}

/** Gives each map of a chart a ground, and puts China into the middle of those of its provinces. */
export function withMapViews(layout: Fields, traces: readonly Fields[], ground: MapGround): Fields {
  const plain = {
    version: 8,
    sources: {},
    layers: [{ id: "ground", type: "background", paint: { "background-color": ground.colour } }],
  };
  const maps = traces.filter(({ type }) => plainText(type).endsWith("map") && type !== "heatmap");
  // Thousands of traces may share a map, and that one have thousands of layers.
  const traceByMap = new Map(maps.map((trace) => [mapOf(trace), trace]));
  const views = Array.from(traceByMap, ([name, trace]) => {
    const map = fieldsOf(layout[name]);
    const isOfProvinces = showsProvinces(trace);
    const hasStyle = isRecord(map.style) || (ground.hasBaseMaps && (map.style || !isOfProvinces));
    const view = isOfProvinces ? { ...map, ...viewOfChina(map, ground.landColour) } : map;
    return [name, hasStyle ? view : { ...view, style: plain }] as const;
  });
  return { ...layout, ...Object.fromEntries(views) };
}

function viewOfChina({ center, layers }: Fields, color: string): Fields {
  const given = Object.entries(fieldsOf(center)).filter(([, degrees]) => Number.isFinite(degrees));
  return {
    center: { lat: 35.98447188736877, lon: 104.6905509528624, ...Object.fromEntries(given) },
    layers: [{ type: "fill", source: provinceBorders, color, below: "traces" }, ...listOf(layers)],
  };
}

/** The maps on which all of China is to be seen, however large they are. */
export function mapsOfChina(layout: Fields, traces: readonly Fields[]): readonly string[] {
  const names = new Set(traces.filter(showsProvinces).map(mapOf));
  return [...names].filter((name) => !Number.isFinite(fieldsOf(layout[name]).zoom));
}

function mapOf({ subplot }: Fields): string {
  return typeof subplot === "string" ? subplot : "map";
}
