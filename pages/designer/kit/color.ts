import { type ColorType, colorTypes } from "#/pages/flow/model/color-type";

/** The one after it, in a circle. */
export function nextColorType(type: ColorType | undefined): ColorType {
  const index = type ? colorTypes.indexOf(type) : 1;
  return colorTypes[(index + 1) % colorTypes.length]!;
}

/** Red, green and blue from 0 to 255. */
type Rgb = readonly number[];
/** The hue in degrees, saturation and value from 0 to 1. */
export type Hsv = readonly number[];

/** Reads codes with three, four, six or eight digits; nothing for any other text. */
export function readHex(text: string): { readonly rgb: Rgb; readonly alpha: string } | undefined {
  const digits = /^#?([\da-f]+)$/i.exec(text.trim())?.[1] ?? "";
  const long = digits.length < 5 ? digits.replaceAll(/./g, "$&$&") : digits;
  if (long.length !== 6 && long.length !== 8) return undefined;
  const [red, green, blue, alpha = "FF"] = long.toUpperCase().match(/../g)!;
  return { rgb: [red, green, blue].map((pair) => Number.parseInt(pair!, 16)), alpha };
}

export function writeHex(rgb: Rgb, alpha = ""): string {
  return `#${rgb.map((part) => Math.round(part).toString(16).padStart(2, "0")).join("")}${alpha}`.toUpperCase();
}

export function toHsv([red = 0, green = 0, blue = 0]: Rgb): Hsv {
  const max = Math.max(red, green, blue);
  const span = max - Math.min(red, green, blue);
  const sixth =
    span === 0
      ? 0
      : max === red
        ? (green - blue) / span
        : max === green
          ? 2 + (blue - red) / span
          : 4 + (red - green) / span;
  return [(sixth * 60 + 360) % 360, max && span / max, max / 255];
}

export function fromHsv([hue = 0, saturation = 0, value = 0]: Hsv): Rgb {
  const part = (shift: number) => {
    const sixth = (shift + hue / 60) % 6;
    return 255 * value * (1 - saturation * Math.max(0, Math.min(sixth, 4 - sixth, 1)));
  };
  return [part(5), part(3), part(1)];
}
