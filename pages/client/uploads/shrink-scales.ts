interface Size {
  readonly width: number;
  readonly height: number;
}

/** How long the longer side may be. */
const edges = [2048, 1792, 1536, 1280, 1024, 768] as const;
/** Browsers draw nothing that is longer. */
const longestSide = 16_000;

/**
 * The scales in which to try a picture, the largest first. It is never enlarged. One that is very long, such as a screenshot
 * of a whole conversation, counts as three times as long as wide, or else nobody could read it.
 */
export function shrinkScales({ width, height }: Size): readonly number[] {
  const longer = Math.max(width, height);
  const counted = Math.max(Math.min(longer, 3 * Math.min(width, height)), (longer * edges[0]) / longestSide);
  return [...new Set(edges.map((edge) => Math.min(edge / counted, 1)))];
}
