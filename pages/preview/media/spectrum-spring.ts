const stiffness = 0.7;
const damping = 0.25;
const precision = 0.01;
const seconds = 1 / 60;

/** A level that stands for silence. */
const silence = -800;

/** Lets the levels of a spectrum swing to where the sound is, instead of jumping. */
export class SpectrumSpring {
  #target: Float32Array | undefined;
  #value: Float32Array | undefined;
  #last: Float32Array | undefined;

  /** Takes what is heard now. Before anything is heard there is nothing to swing to. */
  set(levels: Float32Array): void {
    if (!(Number.isFinite(levels[0]) && levels[0]! < 0)) return;
    this.#target = levels;
    this.#value ??= levels.slice();
    this.#last ??= levels.slice();
  }

  /** The levels one step later. */
  update(): Float32Array | undefined {
    const [value, last, target] = [this.#value, this.#last, this.#target];
    if (!value || !last || !target) return undefined;
    for (let i = 0; i < value.length; i++) {
      const goal = Number.isFinite(target[i]) ? target[i]! : silence;
      const delta = goal - value[i]!;
      const velocity = (value[i]! - last[i]!) / seconds;
      const step = (velocity + stiffness * delta - damping * velocity) * seconds;
      last[i] = value[i]!;
      value[i] = Math.abs(step) < precision && Math.abs(delta) < precision ? goal : value[i]! + step;
    }
    return value;
  }
}
