import { isRecord } from "#/base/is-record";

// Places and sizes on the canvas. To compare two of them, take `shallowEqual`.

export interface XYPosition {
  readonly x: number;
  readonly y: number;
}

export interface Dimensions {
  readonly width: number;
  readonly height: number;
}

/** What a window shows of the canvas. */
export interface Viewport extends XYPosition {
  readonly zoom: number;
}

export const isXYPosition = (value: unknown): value is XYPosition => hasNumbers(value, "x", "y");
export const isViewport = (value: unknown): value is Viewport => hasNumbers(value, "x", "y", "zoom");

/** Two that only touch don't. */
export function rectsIntersect(a: XYPosition & Dimensions, b: XYPosition & Dimensions): boolean {
  return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

/** The smallest area that holds all of these. */
export function areaAround(places: readonly (XYPosition & Partial<Dimensions>)[]): XYPosition & Dimensions {
  if (places.length === 0) return { x: 0, y: 0, width: 0, height: 0 };
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity];
  for (const { x, y, width = 0, height = 0 } of places) {
    [left, top] = [Math.min(left, x), Math.min(top, y)];
    [right, bottom] = [Math.max(right, x + width), Math.max(bottom, y + height)];
  }
  return { x: left, y: top, width: right - left, height: bottom - top };
}

/** The middle of that area. */
export function middleOf(places: readonly XYPosition[]): XYPosition {
  const { x, y, width, height } = areaAround(places);
  return { x: x + width / 2, y: y + height / 2 };
}

function hasNumbers(value: unknown, ...keys: readonly string[]): boolean {
  return isRecord(value) && keys.every((key) => Number.isFinite(value[key]));
}
