/*
 * Rewrites older layouts and traces as new objects and leaves those it was given unchanged. A
 * layout is walked at every depth before its maps are renamed, while a trace has only its own
 * fields and its colour bars brought up to date, so its long data isn't copied item by item. Both
 * ways lead through withTitle.
 */
import { isRecord } from "#/base/is-record";
import { fieldsOf } from "#/base/read-fields";
import { plainText } from "#/base/read-options";
import type { Fields } from "./fields";

// Figures come in older forms of the renderer's JSON, too. These rules bring them to the one that it reads.

export function currentLayout(layout: Fields): Fields {
  const parts = Object.entries(currentPart(layout) as Fields);
  const isFormerMap = ([name]: readonly [string, unknown]) => /^mapbox\d*$/.test(name);
  const current = Object.fromEntries(parts.filter((part) => !isFormerMap(part)));
  for (const [formerName, former] of parts.filter(isFormerMap)) {
    const name = formerName.replace("mapbox", "map");
    // Where both names are used, the newer one wins field by field. The centre is merged by
    // itself, since a spread would replace it whole: lat from one and lon from the other must both
    // survive.
    const map = { ...fieldsOf(former), ...fieldsOf(current[name]) };
    const center = { ...fieldsOf(fieldsOf(former).center), ...fieldsOf(map.center) };
    current[name] = { ...map, center };
  }
  return current;
}

/** A part at any depth. */
function currentPart(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(currentPart);
  if (!isRecord(value)) return value;
  const { cameraposition: camera, ref, ...part } = withTitle(value);
  const isNamed = typeof ref === "string" && ref !== ""; // parts within each other would double with each
  const moved = { ...(camera ? { camera } : {}), ...(isNamed && { xref: ref, yref: ref }) };
  // Moved fields come first, so a camera, xref or yref that the part already has wins over the
  // older form.
  return Object.fromEntries(
    Object.entries({ ...moved, ...part }).map(([name, field]) => [name, currentPart(field)]),
  );
}

/** A title was once a text, with its properties beside it. */
function withTitle({ titlefont, titleposition, titleside, titleoffset, title, ...part }: Fields): Fields {
  const moved = { font: titlefont, position: titleposition, side: titleside, offset: titleoffset };
  // The older properties win over those inside the title, as they are spread last. One that is
  // null is left out, so that it can't wipe out a font given there.
  const given = Object.entries(moved).filter(([, property]) => property !== undefined && property !== null);
  const whole = {
    ...(typeof title === "string" ? { text: title } : fieldsOf(title)),
    ...Object.fromEntries(given),
  };
  return Object.keys(whole).length > 0 ? { ...part, title: whole } : part;
}

const currentTypes = new Map(
  Object.entries({
    heatmapgl: "heatmap",
    pointcloud: "scattergl",
    scattermapbox: "scattermap",
    choroplethmapbox: "choroplethmap",
    densitymapbox: "densitymap",
  }),
);

export function currentTrace(trace: Fields): Fields {
  // What is spread before `rest` is only a default: an orientation in the trace beats bardir, and
  // its own mode beats "markers". What comes after `rest` replaces the older value.
  const { type, subplot, bardir, colorbar, marker, ...rest } = withTitle(trace);
  return {
    ...(type === "pointcloud" && { mode: "markers" }),
    ...((bardir === "h" || bardir === "v") && { orientation: bardir }),
    ...rest,
    ...withoutBlanks(rest),
    type: currentTypes.get(plainText(type)) ?? type,
    ...(typeof subplot === "string" && { subplot: subplot.replace(/^mapbox/, "map") }),
    ...(isRecord(colorbar) && { colorbar: currentPart(colorbar) }),
    ...(isRecord(marker) && {
      marker: isRecord(marker.colorbar) ? { ...marker, colorbar: currentPart(marker.colorbar) } : marker,
    }),
    ...(hasCountryCodes(trace) && { locationmode: "ISO-3" }),
  };
}

/** The renderer passes over all of "lines + text" but "lines+text". */
function withoutBlanks(trace: Fields): Fields {
  const lists = ["mode", "textinfo", "hoverinfo"].map((name) => [name, trace[name]] as const);
  const texts = lists.filter((list): list is [string, string] => typeof list[1] === "string");
  return Object.fromEntries(texts.map(([name, text]) => [name, text.replaceAll(/\s/g, "")]));
}

/** Some figures say that they name countries by words, and give codes. */
function hasCountryCodes({ locationmode, locations }: Fields): boolean {
  // Every location must be three capitals: ["CHN", "China"] keeps its mode. An empty list passes,
  // which changes nothing that is drawn.
  return (
    locationmode === "country names" &&
    Array.isArray(locations) &&
    locations.every((location) => /^[A-Z]{3}$/.test(plainText(location)))
  );
}
