/*
 * Replaces the clock, the window height and the frames, so that the test decides when a frame runs
 * and how long each piece takes.
 */
import { expect, test, vi } from "vitest";
import { drawInTurn } from "./draw-in-turn";

test("of what comes near at once, a frame draws what it has time for, and first what one sees", async () => {
  let now = 0;
  const frames: FrameRequestCallback[] = [];
  vi.stubGlobal("innerHeight", 800);
  vi.stubGlobal("requestAnimationFrame", (draw: FrameRequestCallback) => frames.push(draw));
  const clock = vi.spyOn(performance, "now").mockImplementation(() => now);
  const drawn: number[] = [];
  const add = (top: number) => {
    const getBoundingClientRect = () => ({ top, bottom: top + 100 });
    return drawInTurn({ getBoundingClientRect } as Element, () => {
      // A piece takes 10 ms: the second begins at 10, below the limit of 16, and a third would
      // begin at 20.
      now += 10;
      drawn.push(top);
    });
  };
  // With a height of 800 they lie 700, 300, 400, 0 and 100 pixels away; the third leaves before it
  // is drawn.
  const [, , leave] = [1500, -400, 1200, 300, 900].map(add);
  leave!();
  const drawnInFrames: number[][] = [];
  for (let frame = 0; frame < 2; frame++) {
    await vi.waitFor(() => expect(frames).toHaveLength(1));
    frames.pop()!(now);
    drawnInFrames.push(drawn.splice(0));
  }
  clock.mockRestore();
  vi.unstubAllGlobals();
  expect(drawnInFrames).toEqual([
    [300, 900],
    [-400, 1500],
  ]);
});
