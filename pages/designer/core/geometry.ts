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

function hasNumbers(value: unknown, ...keys: readonly string[]): boolean {
  return isRecord(value) && keys.every((key) => Number.isFinite(value[key]));
}
