import { isRecord } from "#/base/is-record";
import { fieldsOf, listOf } from "#/base/read-fields";
import { plainText } from "#/base/read-options";
import type { FigureSpec } from "#/contracts/chat-data/figure";
import { colorway, darkTemplate, grounds, lands, lightTemplate } from "./chart-theme";
import { currentLayout, currentTrace } from "./current-form";
import type { Fields } from "./fields";
import { mapsOfChina, withMapViews } from "./map-view";
import { onProvinceMap } from "./province-map";
import { keepReadable, readableFont, textOn } from "./text-colours";

/** What the plot renderer draws. */
export interface Chart {
  readonly data: readonly Fields[];
  readonly layout: Fields;
  readonly frames: readonly Fields[];
  /** The maps on which all of China is to be seen, however large they are. */
  readonly mapsOfChina: readonly string[];
}

interface Surroundings {
  readonly theme: keyof typeof grounds;
  readonly fontFamily: string;
  /** There is a service for base maps, such as streets. */
  readonly hasBaseMaps: boolean;
}

/** Makes a chart of a figure, in the colours of the theme. */
export function chartOf({ figure, meta }: FigureSpec, surroundings: Surroundings): Chart {
  const { theme, hasBaseMaps } = surroundings;
  const toTrace = (trace: unknown) =>
    dressTrace(onProvinceMap(currentTrace(fieldsOf(trace)), meta?.mapPreset), theme);
  const data = figure.data.map(toTrace);
  const ground = { colour: grounds[theme], landColour: lands[theme], hasBaseMaps };
  const layout = withMapViews(currentLayout(figure.layout), data, ground);
  return {
    data,
    layout: dressLayout(layout, surroundings),
    mapsOfChina: mapsOfChina(layout, data),
    frames: listOf(figure.frames).map((frame) => {
      const { data: traces, layout, ...rest } = fieldsOf(frame);
      return {
        ...rest,
        ...(Array.isArray(traces) && { data: traces.map(toTrace) }),
        ...(isRecord(layout) && { layout: currentLayout(layout) }),
      };
    }),
  };
}

/** How a chart differs between a page, which shows its title above it, and a picture. */
export function lookOnPage({ data, layout: { title, margin } }: Chart): Fields {
  const side = data.some(({ type }) => type === "indicator") ? 48 : 24; // gauges have numbers around them
  const hasSubtitle = fieldsOf(title).subtitle !== undefined;
  return {
    title: hasSubtitle ? title : undefined,
    margin: { l: side, r: side, t: hasSubtitle ? 72 : 24, b: 24, ...fieldsOf(margin) },
  };
}

/** The chart fills its place, and the colours of its ground are the theme's, whatever the figure says. */
function dressLayout(layout: Fields, { theme, fontFamily }: Surroundings): Fields {
  const { width: _, height: __, ...rest } = layout;
  const dressed = {
    ...rest,
    template: layout.template ?? lightTemplate,
    font: { family: fontFamily, ...fieldsOf(layout.font) },
    autosize: true,
    dragmode: false,
    colorway: Array.isArray(layout.colorway) ? layout.colorway : colorway,
    piecolorway: Array.isArray(layout.piecolorway) ? layout.piecolorway : colorway,
  };
  if (theme === "light") return dressed;
  return {
    ...(keepReadable(dressed, grounds.dark) as Fields),
    template: darkTemplate,
    paper_bgcolor: grounds.dark,
    plot_bgcolor: grounds.dark,
  };
}

function dressTrace(trace: Fields, theme: keyof typeof grounds): Fields {
  if (trace.type === "table") return dressTable(trace, theme);
  // The renderer would cut off what stands above the highest bar.
  const isCut =
    trace.type === "bar" && [trace.textposition].flat().some((place) => /outside/i.test(plainText(place)));
  const whole = isCut ? { cliponaxis: false, ...trace } : trace;
  if (theme === "light") return whole;
  const isOnGround = plainText(trace.type).startsWith("scatter");
  const { marker } = whole;
  return withReadable(
    { ...whole, ...(isRecord(marker) && { marker: withReadable(marker, ["colorbar"]) }) },
    isOnGround ? ["colorbar", "textfont"] : ["colorbar"],
  );
}

function withReadable(part: Fields, names: readonly string[]): Fields {
  const texts = Object.entries(part).filter(([name]) => names.includes(name));
  return { ...part, ...(keepReadable(Object.fromEntries(texts), grounds.dark) as Fields) };
}

function dressTable({ header, cells, ...table }: Fields, theme: keyof typeof grounds): Fields {
  const { values, ...look } = fieldsOf(cells);
  const whole = { ...look, values: withTimesForPeople(values) };
  if (theme === "light") return { ...table, header, cells: whole };
  return { ...table, header: dressCells(header), cells: dressCells(whole) };
}

/** A cell breaks its lines at spaces only, and cuts off what is too long: "2027-01-31T09:30:00.000000". */
function withTimesForPeople(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(withTimesForPeople);
  if (typeof value !== "string") return value;
  return value.replace(/^(\d{4}-\d\d-\d\d)T(\d\d:\d\d(?::\d\d)?)(?:\.0+(?!\d))?/, "$1 $2");
}

/** The texts of a table stand on the fills of their cells, which may have one each. */
function dressCells(part: unknown): Fields {
  const { font, fill, ...rest } = fieldsOf(part);
  const { color } = fieldsOf(fill);
  if (color === undefined) return { ...rest, font: readableFont(font, grounds.dark) };
  return { ...rest, fill, font: { color: textOnEach(color), ...fieldsOf(font) } };
}

function textOnEach(fill: unknown): unknown {
  return Array.isArray(fill) ? fill.map(textOnEach) : textOn(fill);
}
