/*
 * Checks the geometry of the outpaint frame on a stage of 800 by 600: how it is laid out, what it
 * means for the new picture, and how its corners move it.
 */
import { expect, test } from "vitest";
import { dragCorner, layOutFrame, marginsOf, type OutpaintChoice, outpaintedSize } from "./outpaint-frame";

const stage = { width: 800, height: 600 };
const layOut = (choice: OutpaintChoice, picture = stage) => layOutFrame(picture, stage, choice);

test.each([
  ["origin", { width: 672, height: 504 }, 1],
  ["4:3", { width: 672, height: 504 }, 1],
  ["16:9", { width: 896, height: 504 }, 800 / 896],
  ["1:1", { width: 672, height: 672 }, 600 / 672],
] as const)("a frame of the ratio %s lies around the picture and is seen whole", (ratio, frame, scale) => {
  // The picture takes 0.84 of the stage. At 16:9 its height of 504 needs a width of 896, which is
  // more than 800, so the scale shrinks the whole to fit.
  expect(layOut({ ratio })).toEqual({
    picture: { width: 672, height: 504 },
    frame,
    offset: { x: 0, y: 0 },
    scale,
  });
});

test("a wide frame tells how large the new picture is and what is to be filled", () => {
  const layout = layOut({ ratio: "16:9" });
  // The picture is 1600 / 672 times as large as shown, so 896 becomes 2133. The extra width of 224
  // is split into 112 on either side.
  expect(outpaintedSize(layout, { width: 1600, height: 1200 })).toEqual({ width: 2133, height: 1200 });
  expect(marginsOf(layout)).toEqual({ left: 112, top: 0, right: 112, bottom: 0 });
});

test.each([
  // What is dragged, how far, and the margins then.
  [
    { x: 1, y: 1 },
    { x: 60, y: 40 },
    { left: 0, top: 0, right: 60, bottom: 40 },
  ],
  [
    { x: -1, y: -1 },
    { x: -60, y: -40 },
    { left: 60, top: 40, right: 0, bottom: 0 },
  ],
  [
    { x: 1, y: -1 },
    { x: -50, y: 50 },
    { left: 0, top: 0, right: 0, bottom: 0 },
  ],
  [
    { x: 1, y: 1 },
    { x: 9000, y: 0 },
    { left: 0, top: 0, right: 400, bottom: 0 },
  ],
] as const)("the corner %o dragged by %o moves the two sides that meet there", (corner, way, margins) => {
  const picture = { width: 200, height: 100 };
  const choice = dragCorner(layOut({ ratio: "origin" }, picture), corner, way);
  // A pull inwards leaves no margin below 0, and one of 9000 stops at 400.
  expect(marginsOf(layOut({ ratio: "origin", ...choice }, picture))).toEqual(margins);
});
