import {
  type Dimensions,
  rectsIntersect,
  type Viewport,
  type XYPosition,
} from "#/pages/designer/core/geometry";

interface EndPointer {
  /** From the middle of the canvas, in pixels of the screen. */
  readonly x: number;
  readonly y: number;
  /** In degrees; an arrow that points to the left has none. */
  readonly angle: number;
}

/** Where an arrow points at a node that is out of sight; nothing for one that shows. */
export function endPointer(
  node: XYPosition & Dimensions,
  { x, y, zoom }: Viewport,
  canvas: Dimensions,
): EndPointer | undefined {
  const [width, height] = [canvas.width / zoom, canvas.height / zoom];
  const [left, top] = [-x / zoom, -y / zoom];
  const margin = 30 / zoom + 4 * zoom;
  const nearby = {
    x: left - margin,
    y: top - margin,
    width: width + 2 * margin,
    height: height + 2 * margin,
  };
  if (width === 0 || rectsIntersect(node, nearby)) return undefined;
  const way = {
    x: node.x + node.width / 2 - left - width / 2,
    y: node.y + node.height / 2 - top - height / 2,
  };
  const toBorder = Math.min(width / 2 / Math.abs(way.x), height / 2 / Math.abs(way.y));
  // Well inside the border, where no tool lies over it.
  const scale = (toBorder * zoom) / 1.5;
  return { x: way.x * scale, y: way.y * scale, angle: (Math.atan2(-way.y, -way.x) * 180) / Math.PI };
}
