/*
 * Checks what chartOf makes of a figure, through a helper that wraps traces and a layout in a spec
 * and runs the whole conversion. An expectation therefore sees older forms, maps, colours and
 * table texts as they come out together, not one rule alone. Further tests take the addresses from
 * such a chart, and the title and file name from a text. Where toMatchObject is used, fields that
 * it doesn't name may change freely.
 */
import { expect, test } from "vitest";
import { countWork } from "#/base/count-work";
import type { FigureSpec } from "#/contracts/chat-data/figure";
import { chartOf } from "./chart";
import { addressesIn } from "./chart-sources";
import { chartTitle, figureFileName } from "./figure-title";
import { provinceBorders } from "./province-map";

function chart(data: object[], layout = {}, theme: "light" | "dark" = "light", meta = {}) {
  const spec = { version: "1", figure: { data, layout }, meta } as FigureSpec;
  return chartOf(spec, { theme, fontFamily: "Ours", hasBaseMaps: false });
}
/**
 * Four ways to name a province: a code with letters, a name with a blank before it, and a number
 * as text or as itself. All must come out as the numbers in `codes`, in the same order.
 */
const provinces = { type: "choropleth", locations: ["CN-BJ", " 上海市", "440000", 510000], z: [1, 2, 3, 4] };
const codes = [110000, 310000, 440000, 510000];
const shapes = { type: "Feature", geometry: { type: "Polygon", coordinates: [[[1, 2]]] } };

// One place that isn't a province, such as Tokyo, keeps the whole trace on the ordinary map.
// Shapes that a figure brings win over the borders of provinces, unless its preset asks for
// provinces or the shapes have no features.
test.each([
  ["names and codes of provinces", provinces, {}, { type: "choroplethmap", locations: codes }],
  ["a place elsewhere", { ...provinces, locations: ["北京", "Tokyo"] }, {}, { type: "choropleth" }],
  ["shapes of its own", { ...provinces, geojson: shapes }, {}, { type: "choropleth", geojson: shapes }],
  [
    "shapes of its own, and the wish for provinces",
    { ...provinces, geojson: shapes },
    { mapPreset: "china-provinces" },
    { geojson: provinceBorders },
  ],
  ["an empty map", { ...provinces, geojson: { features: [] } }, {}, { geojson: provinceBorders }],
])("with %s a trace gets the map that fits", (_, trace, meta, expected) => {
  expect(chart([trace], {}, "light", meta).data[0]).toMatchObject(expected);
});

test.each([
  ["type", "bar"],
  ["textposition", "bar"],
  ["locations", "choropleth"],
])("a figure may hold anything as its %s", (field, type) => {
  // String() throws on this, as its toString is no function and valueOf gives back the object. The
  // trace must still come through.
  const odd = { toString: 1 }; // can't be written as a text
  expect(chart([{ type, [field]: [odd] }], {}, "dark").data).toHaveLength(1);
});

test("a map of provinces shows all of China unless the figure wants to be nearer", () => {
  // The zoom stands under the older name and the centre under the newer one, so both have to end
  // up in one map. Either shows that the figure chose its own view, which leaves mapsOfChina
  // empty.
  const former = { mapbox: { zoom: 4 }, map: { center: { lat: 30 } } };
  const near = chart([provinces], former);
  expect([near.layout.map, near.layout.mapbox]).toMatchObject([{ zoom: 4, center: { lat: 30 } }, undefined]);
  expect([near.mapsOfChina, chart([provinces]).mapsOfChina]).toEqual([[], ["map"]]);
});

test("a map of thousands of layers is prepared once for all of its thousands of traces", () => {
  const many = <Item>(item: Item) => Array.from({ length: 12_000 }, () => item);
  const workedMs = countWork();
  const { layout } = chart(many(provinces), { map: { layers: many({}) } });
  // One layer is added for the map, not one for each trace: 12,000 + 1. Going through the layers
  // again for each trace would take 12,000 × 12,000 = 144 million steps.
  expect(layout.map).toHaveProperty("layers.length", 12_001);
  expect(workedMs()).toBeLessThan(1000);
});

test("figures in older forms look as they were meant", () => {
  // The last two traces differ only in their location: CHN has the form of a code and changes the
  // mode, China doesn't.
  const { data, layout } = chart(
    [
      { type: "bar", bardir: "h", marker: { colorbar: { title: "Sales" } } },
      { type: "scattermapbox", subplot: "mapbox2" },
      { type: "scatter", mode: "lines + text" },
      { type: "choropleth", locationmode: "country names", locations: ["CHN"] },
      { type: "choropleth", locationmode: "country names", locations: ["China"] },
    ],
    { title: "Sales", titlefont: { size: 20 }, annotations: [{ text: "a", ref: "paper" }] },
  );
  expect(data).toMatchObject([
    { orientation: "h", marker: { colorbar: { title: { text: "Sales" } } } },
    { type: "scattermap", subplot: "map2" },
    { mode: "lines+text" },
    { locationmode: "ISO-3" },
    { locationmode: "country names" },
  ]);
  expect(layout).toMatchObject({
    title: { text: "Sales", font: { size: 20 } },
    annotations: [{ xref: "paper", yref: "paper" }],
  });
});

test("parts within each other aren't copied in place of a name: each level would double all below it", () => {
  // Copied to both xref and yref, these three levels would already hold "paper" 2 × 2 × 2 = 8
  // times. A `ref` that isn't a text is dropped instead.
  const { layout } = chart([], { annotations: [{ text: "a", ref: { ref: { ref: "paper" } } }] });
  expect(layout.annotations).toEqual([{ text: "a" }]);
});

test("what was drawn for paper can be read in the dark", () => {
  // The first annotation has a pale ground of its own, so its text must be dark; the second stands
  // on the chart's dark ground, where navy has to give way to white. Orange can be read there and
  // stays.
  const layout = {
    paper_bgcolor: "white",
    font: { color: "#222" },
    xaxis: { color: "black", tickfont: { color: "orange" } },
    annotations: [
      { text: "On paper", bgcolor: "#fffbe6" },
      { text: "Not", font: { color: "navy" } },
    ],
  };
  // With a list of fills, the font needs a list as well: dark on lavender, white on black.
  const table = { type: "table", header: { fill: { color: ["lavender", "black"] } }, cells: {} };
  const dark = chart([{ type: "scatter", textfont: { color: "black" } }, table], layout, "dark");
  const [light, ink] = [{ color: "#ffffff" }, { color: "#172033" }];
  expect(dark.layout).toMatchObject({
    paper_bgcolor: "#0f1116",
    font: light,
    xaxis: { ...light, tickfont: { color: "orange" } },
    annotations: [{ font: ink }, { font: light }],
  });
  expect(dark.data).toMatchObject([
    { textfont: light },
    { header: { font: { color: ["#172033", "#ffffff"] } } },
  ]);
  expect(chart([], layout).layout).toMatchObject(layout);
});

test("a time in a table has a space at which its cell can break the line", () => {
  // Only a fraction of nothing but zeros is dropped, so .250Z stays. A date without a time, a text
  // that doesn't begin with a date, and a number stay as they are.
  const column = ["2027-01-31T09:30:00.000000", "2027-01-31T09:30:15.250Z", "2027-01-31", "at T09:30", 5];
  const { data } = chart([{ type: "table", cells: { values: [column] } }]);
  const times = ["2027-01-31 09:30:00", "2027-01-31 09:30:15.250Z", ...column.slice(2)];
  expect(data).toMatchObject([{ cells: { values: [times] } }]);
});

test("whatever a figure would load from elsewhere is known before", () => {
  // The address in `text` is only shown, never loaded, so it isn't listed. Neither are the borders
  // of provinces nor a picture held in a data: address. The layout is searched first, which puts
  // the image ahead of the shapes.
  const far = { type: "choropleth", geojson: "https://shapes.test/a.json", text: ["https://text.test"] };
  const images = [{ source: "https://images.test/a.png" }, { source: "data:image/png;base64," }];
  expect(addressesIn(chart([far, provinces], { images }))).toEqual([
    "https://images.test/a.png",
    "https://shapes.test/a.json",
  ]);
});

// The longest title keeps its first 990 characters and its last 10, with … between them. One that
// is only markup counts as no title, and its file gets the fallback name.
test.each([
  ["Q1 <b>Revenue</b><br>2024", "Q1 Revenue 2024", "Q1_Revenue_2024"],
  ["  a/b: 50%_ ", "a/b: 50%_", "a-b-_50%"],
  ["...", "...", "figure"],
  ["<br>", undefined, "figure"],
  [`a${"-".repeat(2000)}b`, `a${"-".repeat(989)}…${"-".repeat(9)}b`, `a${"-".repeat(989)}…${"-".repeat(9)}b`],
])("the title %j reads %j, and names a file %j", (text, title, fileName) => {
  expect(chartTitle({ title: { text } })).toBe(title);
  expect(figureFileName(title ?? "")).toBe(fileName);
});
