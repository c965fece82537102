/*
 * Leads a sound through an analyser on its way to the speakers and paints its frequencies on a
 * canvas. While it plays, each frame reads the levels, lets a spring move towards them and draws
 * bars from where the spring stands. A pause halts both the frames and the audio context.
 */
import type { Disposable } from "#/base/lifetime";
import { spectrumBars, spectrumColour } from "./spectrum-bars";
import { SpectrumSpring } from "./spectrum-spring";

/** Draws what is heard of a sound while it plays. Listens to the element as long as it lives, and only once. */
export class Spectrum implements Disposable {
  isDark = false;
  readonly #context = new AudioContext();
  readonly #analyser = new AnalyserNode(this.#context, { fftSize: 2048, smoothingTimeConstant: 0.5 });
  /**
   * Filled anew in each frame. The spring's target is a view of this same memory, not a copy.
   */
  readonly #levels = new Float32Array(this.#analyser.frequencyBinCount);
  readonly #spring = new SpectrumSpring();
  readonly #canvas: HTMLCanvasElement;
  readonly #drawing: CanvasRenderingContext2D;
  readonly #resizes = new ResizeObserver(() => this.#fit());
  readonly #events = new AbortController();
  #frame = 0;

  constructor(sound: HTMLAudioElement, canvas: HTMLCanvasElement) {
    this.#canvas = canvas;
    this.#drawing = canvas.getContext("2d")!;
    // From here on the element is heard only through this graph, hence the last link to the
    // destination.
    this.#context.createMediaElementSource(sound).connect(this.#analyser).connect(this.#context.destination);
    this.#resizes.observe(canvas);
    const { signal } = this.#events;
    sound.addEventListener("play", () => this.#follow(), { signal });
    sound.addEventListener("pause", () => this.#rest(), { signal });
    // The player creates this after the sound has begun, so that play event has already passed.
    this.#follow();
  }

  dispose(): void {
    this.#events.abort();
    this.#resizes.disconnect();
    cancelAnimationFrame(this.#frame);
    void this.#context.close();
  }

  #follow(): void {
    void this.#context.resume();
    // Without this a second play event would leave two loops running, and only the later could be
    // cancelled.
    cancelAnimationFrame(this.#frame);
    const draw = () => {
      this.#draw();
      this.#frame = requestAnimationFrame(draw);
    };
    draw();
  }

  #rest(): void {
    void this.#context.suspend();
    cancelAnimationFrame(this.#frame);
  }

  /**
   * The observer also reports once when it starts, which gives the first size. 400 CSS pixels at a
   * ratio of 2 become 800 by 266.
   */
  #fit(): void {
    this.#canvas.width = Math.round(this.#canvas.clientWidth * devicePixelRatio);
    this.#canvas.height = Math.trunc(this.#canvas.width / 3);
  }

  #draw(): void {
    this.#analyser.getFloatFrequencyData(this.#levels);
    // What is higher is hardly heard.
    this.#spring.set(this.#levels.subarray(0, Math.floor(this.#levels.length * 0.2)));
    // Nothing comes until a first finite level was heard, as the analyser reports silence as minus
    // infinity.
    const levels = this.#spring.update();
    if (!levels) return;
    const { width, height } = this.#canvas;
    const { minDecibels: min, maxDecibels: max } = this.#analyser;
    this.#drawing.clearRect(0, 0, width, height);
    for (const bar of spectrumBars(levels, { width, height, min, max })) {
      this.#drawing.fillStyle = spectrumColour(bar.share, this.isDark);
      this.#drawing.fillRect(bar.x, bar.y, bar.width, bar.height);
    }
  }
}
