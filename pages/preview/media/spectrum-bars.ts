interface SpectrumBar {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
  /** How loud it is, from 0 to 1. */
  readonly share: number;
}

interface SpectrumPlace {
  readonly width: number;
  readonly height: number;
  /** The levels, in decibels, between which bars grow. */
  readonly min: number;
  readonly max: number;
}

const margin = 10;
const gap = 2;

/** Bars for the levels of a spectrum, each for as many as there is room for. Those too many end beyond the right edge. */
export function spectrumBars(
  levels: Float32Array,
  { width, height, min, max }: SpectrumPlace,
): SpectrumBar[] {
  const count = Math.min(Math.floor((width - 2 * margin) / (2 * gap)), levels.length);
  const levelsOfBar = Math.max(Math.floor(levels.length / count), 1);
  const barWidth = (width - 2 * margin - gap * (count - 1)) / count;
  return Array.from({ length: Math.floor(levels.length / levelsOfBar) }, (_, index) => {
    const loudest = Math.max(...levels.subarray(index * levelsOfBar, (index + 1) * levelsOfBar));
    const share = (loudest - min) / (max - min);
    const end = margin + ((1 - share) * height) / 2;
    const y = Math.min(end, height - end);
    return { x: index * 2 * barWidth, y, width: barWidth, height: height - 2 * y, share };
  });
}

export function spectrumColour(share: number, isDark: boolean): string {
  const [hue, saturation, lightness] = isDark
    ? [(1 - share) * 200 + 140, 80, Math.min(60 + 30 * share, 85)]
    : [(1 - share) * 340, 100, 50];
  return `hsl(${hue} ${saturation}% ${lightness}% / ${0.3 * share + 0.7})`;
}
