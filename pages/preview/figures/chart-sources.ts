import { CachedLoader } from "#/base/cached-loader";
import { isRecord } from "#/base/is-record";
import { listOf, recordOf, textOf } from "#/base/read-fields";
import { isWebAddress } from "#/base/web-address";
import { deployment } from "#/pages/client/deployment";
import { fetchJson } from "#/pages/client/request";
import type { Chart } from "./chart";
import type { Fields } from "./fields";
import { provinceBorders, showsProvinces } from "./province-map";

const borders = new CachedLoader<string, unknown>((url) => fetchJson(url, recordOf, { send: fetch }));

/** Puts the borders themselves in place of their address, where a chart shows provinces. */
export async function withBorders(chart: Chart): Promise<Chart> {
  const traces = [chart.data, ...chart.frames.map(({ data }) => listOf(data) as readonly Fields[])].flat();
  if (!traces.some(showsProvinces)) return chart;
  const shapes = await borders.get(deployment().mapDataURL + provinceBorders);
  // Data can be long, and can't hold the address.
  const fill = (value: unknown): unknown => {
    if (showsProvinces({ geojson: value })) return shapes;
    if (Array.isArray(value)) return typeof value[0] === "object" ? value.map(fill) : value;
    if (!isRecord(value)) return value;
    return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, fill(field)]));
  };
  return fill(chart) as Chart;
}

/** No chart needs more. What others name beyond these comes only from places that the user has let in for them. */
const mostAddresses = 100;

/** What a chart would load from elsewhere, such as the shapes of a map or a picture behind the lines. */
export function addressesIn({ data, layout }: Chart): readonly string[] {
  const found = new Set<string>();
  const look = (value: unknown): void => {
    if (found.size === mostAddresses) return;
    if (typeof value === "object" && value !== null) Object.values(value).forEach(look);
    else if (isWebAddress(textOf(value))) found.add(value as string);
  };
  look(layout);
  for (const { geojson, source } of data) if (!showsProvinces({ geojson })) look([textOf(geojson), source]);
  return [...found];
}
