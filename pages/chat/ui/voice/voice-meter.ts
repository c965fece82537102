const maxBars = 240;
const barIntervalMs = 50;

/** How loud a moment is, from 0 to 1. What a quiet room sounds like counts as silence. */
export function computeVoiceLevel(samples: Float32Array): number {
  const power = samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length;
  return Math.min(Math.max(Math.sqrt(power) - 0.012, 0) * 8, 1);
}

/** The latest levels of a voice, smoothed so that they are calm to look at. */
export class VoiceMeter {
  /** Oldest first. */
  bars: readonly number[] = [];

  #level = 0;
  #lastBarAt = -Infinity;

  /** Takes what is heard in one frame, and tells whether there is a new bar. */
  hear(samples: Float32Array, now: number): boolean {
    this.#level = this.#level * 0.72 + computeVoiceLevel(samples) * 0.28;
    if (now - this.#lastBarAt < barIntervalMs) return false;
    this.#lastBarAt = now;
    this.bars = [...this.bars, this.#level].slice(-maxBars);
    return true;
  }
}
