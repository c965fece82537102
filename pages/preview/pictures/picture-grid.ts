import type { Picture } from "./picture";

const mostShown = 4;

/** How several pictures share the room of one card. */
interface PictureGrid {
  readonly shown: readonly Picture[];
  /** How many there are besides; the last one that is shown tells of them. */
  readonly hiddenCount: number;
  /** Of every place in the grid, such as "4 / 3". A single picture keeps its own. */
  readonly aspectRatio: string;
}

export function arrangePictures(images: readonly Picture[]): PictureGrid {
  return {
    shown: images.slice(0, mostShown),
    hiddenCount: Math.max(0, images.length - mostShown),
    aspectRatio: gridAspectRatio(images),
  };
}

/** The ratio that all images nearly have, or one that crops few of them much. */
function gridAspectRatio(images: readonly Picture[]): string {
  const ratios = images.flatMap(({ width, height }) => (width && height ? width / height : []));
  if (ratios.length === 0) return "4 / 3";
  const mean = Math.exp(ratios.reduce((sum, ratio) => sum + Math.log(ratio), 0) / ratios.length);
  if (ratios.every((ratio) => Math.abs(Math.log(ratio / mean)) < 0.18)) return snapAspectRatio(mean);
  const share = (test: (ratio: number) => boolean) => ratios.filter(test).length / ratios.length;
  if (share((ratio) => ratio > 1.15) >= 0.66) return "4 / 3";
  return share((ratio) => ratio < 0.87) >= 0.66 ? "3 / 4" : "1 / 1";
}

function snapAspectRatio(ratio: number): string {
  if (ratio < 3 / 4) return "3 / 4";
  if (ratio > 16 / 9) return "16 / 9";
  if (Math.abs(ratio - 1) <= 0.04) return "1 / 1";
  if (Math.abs(ratio - 4 / 3) <= 0.05) return "4 / 3";
  if (Math.abs(ratio - 3 / 4) <= 0.05) return "3 / 4";
  if (Math.abs(ratio - 16 / 9) <= 0.05) return "16 / 9";
  return `${Math.max(1, Math.round(ratio * 1000))} / 1000`;
}
