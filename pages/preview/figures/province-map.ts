import { fieldsOf, listOf } from "#/base/read-fields";
import { plainText } from "#/base/read-options";
import type { Fields } from "./fields";
import { provinceCodesOf } from "./province-codes";

/** Where the map service keeps the borders of the provinces. */
export const provinceBorders = "/areas_v3/bound/100000_full.json";

export function showsProvinces({ geojson }: Fields): boolean {
  return typeof geojson === "string" && geojson.includes(provinceBorders);
}

/** Draws a trace that names provinces of China on a map of them, unless it brings a map of its own. */
export function onProvinceMap(trace: Fields, preset: unknown): Fields {
  const codes = plainText(trace.type).startsWith("choropleth") && provinceCodesOf(trace.locations);
  if (!codes || (preset !== "china-provinces" && hasShapes(trace.geojson))) return trace;
  const { locationmode: _, ...rest } = trace;
  return {
    ...rest,
    type: "choroplethmap",
    geojson: provinceBorders,
    featureidkey: "properties.adcode",
    locations: codes,
  };
}

function hasShapes(geojson: unknown): boolean {
  if (typeof geojson === "string") return !showsProvinces({ geojson });
  const { features, geometry, coordinates } = fieldsOf(geojson);
  return listOf(features).some(hasShapes) || !!(geometry && hasShapes(geometry)) || hasNumber(coordinates);
}

function hasNumber(value: unknown): boolean {
  return Array.isArray(value) ? value.some(hasNumber) : Number.isFinite(value);
}
