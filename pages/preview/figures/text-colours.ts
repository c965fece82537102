import { rgb } from "d3-color";
import { isRecord } from "#/base/is-record";
import { fieldsOf } from "#/base/read-fields";
import { plainText } from "#/base/read-options";
import type { Fields } from "./fields";

const darkText = "#172033";
const lightText = "#ffffff";

/** The colour in which a text can be read on a ground. One that can't be parsed counts as dark. */
export function textOn(ground: unknown): string {
  return luminanceOf(ground) > 0.42 ? darkText : lightText;
}

/**
 * Gives texts that were written for another ground a colour that can be read on this one. What has a ground of its own
 * brings it along.
 */
export function keepReadable(part: unknown, ground: string): unknown {
  if (Array.isArray(part)) return part.map((each) => keepReadable(each, ground));
  if (!isRecord(part)) return part;
  const own = typeof part.bgcolor === "string" && rgb(part.bgcolor).opacity > 0.5 ? part.bgcolor : undefined;
  const entries = Object.entries(part).map(([name, field]) => {
    if (name.endsWith("font")) return [name, readableFont(field, own ?? ground)];
    const inner = keepReadable(field, own ?? ground);
    // The colour of an axis is that of its texts.
    return [name, /axis\d*$/.test(name) && isRecord(inner) ? readableFont(inner, ground) : inner];
  });
  const readablePart = Object.fromEntries(entries) as Fields;
  return own && !part.font ? { ...readablePart, font: { color: textOn(own) } } : readablePart;
}

export function readableFont(font: unknown, ground: string): Fields {
  const { color, ...rest } = fieldsOf(font);
  return color === undefined ? rest : { ...rest, color: readable(color, ground) };
}

function readable(colour: unknown, ground: string): unknown {
  if (typeof colour !== "string") return colour;
  const [brighter, darker] = [luminanceOf(colour), luminanceOf(ground)].toSorted((a, b) => b - a);
  return (brighter! + 0.05) / (darker! + 0.05) < 3 ? textOn(ground) : colour;
}

/** From 0 for black to 1 for white, as the eye sees it. */
function luminanceOf(colour: unknown): number {
  const { r, g, b } = rgb(plainText(colour));
  const [red, green, blue] = [r, g, b].map((channel) => {
    const share = (channel || 0) / 255;
    return share <= 0.03928 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!;
}
