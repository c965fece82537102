/** Draws the latest levels as bars, the newest at the right edge, in the text's colour. */
export function drawBars(canvas: HTMLCanvasElement, bars: readonly number[]): void {
  const ratio = devicePixelRatio;
  // Setting the size also wipes the canvas and resets its context, so the former bars vanish and
  // the colour has to be set afterwards.
  const width = (canvas.width = Math.max(Math.floor(canvas.clientWidth * ratio), 1));
  const height = (canvas.height = Math.max(Math.floor(canvas.clientHeight * ratio), 1));
  const context = canvas.getContext("2d")!;
  context.fillStyle = getComputedStyle(canvas).color;
  const step = 6 * ratio;
  // At a width of 100 and a ratio of 1 this takes 17 bars; the oldest starts at -2, partly cut off
  // by the left edge.
  const shown = bars.slice(-Math.ceil(width / step));
  for (const [index, level] of shown.entries()) {
    const barHeight = Math.max(level * (height - 8 * ratio), 3 * ratio);
    context.globalAlpha = 0.35 + 0.65 * level;
    context.beginPath();
    const left = width - (shown.length - index) * step;
    context.roundRect(left, (height - barHeight) / 2, 3 * ratio, barHeight, 1.5 * ratio);
    context.fill();
  }
}
