export interface Size {
  readonly width: number;
  readonly height: number;
}

export interface Point {
  readonly x: number;
  readonly y: number;
}

/** The size with so many quarter turns. */
export function turnSize({ width, height }: Size, turns: number): Size {
  return turns % 2 === 0 ? { width, height } : { width: height, height: width };
}

/** The largest size of the same shape that fits into another one. It is never enlarged. */
export function fitSize(size: Size, room: Size): Size {
  const factor = Math.min(Math.max(room.width, 1) / size.width, Math.max(room.height, 1) / size.height, 1);
  return factor === 1 ? size : scaleSize(size, factor);
}

/** In whole pixels, of which at least one remains. */
export function scaleSize({ width, height }: Size, factor: number): Size {
  const scale = (length: number) => Math.max(1, Math.round(length * factor));
  return { width: scale(width), height: scale(height) };
}
