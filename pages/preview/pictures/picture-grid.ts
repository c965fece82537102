import type { Picture } from "./picture";

/** The ratio of every place in a grid: the one that all images nearly have, or one that crops few of them much. */
export function gridAspectRatio(images: readonly Picture[]): string {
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
