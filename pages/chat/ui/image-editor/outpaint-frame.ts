import { fitSize, type Point, scaleSize, type Size } from "./size";

// A picture is painted on beyond its edges: the user puts a frame around it, and what is between them is to be filled.

/** The shapes that a frame can have. That of the picture is "origin". */
export const outpaintRatios = { origin: undefined, "1:1": 1, "4:3": 4 / 3, "16:9": 16 / 9, "9:16": 9 / 16 };

export type OutpaintRatio = keyof typeof outpaintRatios;

/** What the user has chosen. A frame that was dragged to its size counts before the ratio. */
export interface OutpaintChoice {
  readonly ratio: OutpaintRatio;
  readonly frame?: Size;
  /** How far the picture's middle is from the frame's. */
  readonly offset?: Point;
}

/** Sizes in pixels of the screen, before all of them are made smaller by `scale` to be seen whole. */
export interface OutpaintLayout {
  readonly picture: Size;
  readonly frame: Size;
  readonly offset: Point;
  readonly scale: number;
}

const margin = 48;
/** How many times as long as the picture's sides those of the frame can be. */
const largest = 3;

/** Lays a picture out in the middle of a stage, with a frame around it if there is to be one. */
export function layOutPicture(size: Size, stage: Size, choice?: OutpaintChoice): OutpaintLayout {
  const picture = fitSize(size, stage);
  if (choice) return layOutFrame(picture, stage, choice);
  return { picture, frame: picture, offset: { x: 0, y: 0 }, scale: 1 };
}

export function layOutFrame(picture: Size, stage: Size, choice: OutpaintChoice): OutpaintLayout {
  const box = fitSize(picture, { width: stage.width - 2 * margin, height: stage.height - 2 * margin });
  const frame = choice.frame
    ? limitFrame(choice.frame, box)
    : frameOfRatio(outpaintRatios[choice.ratio], box);
  return {
    picture: box,
    frame,
    offset: limitOffset(choice.offset ?? { x: 0, y: 0 }, frame, box),
    scale: Math.min(stage.width / frame.width, stage.height / frame.height, 1),
  };
}

function frameOfRatio(ratio: number | undefined, box: Size): Size {
  const own = box.width / box.height;
  if (ratio === undefined || Math.abs(own - ratio) < 0.0001) return box;
  const frame =
    ratio > own
      ? { width: Math.round(box.height * ratio), height: box.height }
      : { width: box.width, height: Math.round(box.width / ratio) };
  return fitSize(frame, scaleSize(box, largest));
}

function limitFrame({ width, height }: Size, box: Size): Size {
  return {
    width: limit(width, box.width, box.width * largest),
    height: limit(height, box.height, box.height * largest),
  };
}

/** The picture stays within its frame. */
function limitOffset({ x, y }: Point, frame: Size, box: Size): Point {
  const most = { x: Math.max(0, frame.width - box.width) / 2, y: Math.max(0, frame.height - box.height) / 2 };
  return { x: limit(x, -most.x, most.x), y: limit(y, -most.y, most.y) };
}

const limit = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most);

/** A corner of the frame: -1 is left or top, 1 is right or bottom. */
export interface FrameCorner {
  readonly x: -1 | 1;
  readonly y: -1 | 1;
}

/** Moves a corner of the frame by so many pixels of the screen, while the corner opposite stays where it is. */
export function dragCorner(
  { picture, frame, offset, scale }: OutpaintLayout,
  corner: FrameCorner,
  way: Point,
): Required<Pick<OutpaintChoice, "frame" | "offset">> {
  const next = limitFrame(
    {
      width: Math.round(frame.width + (way.x / scale) * corner.x),
      height: Math.round(frame.height + (way.y / scale) * corner.y),
    },
    picture,
  );
  const moved = {
    x: offset.x - (corner.x * (next.width - frame.width)) / 2,
    y: offset.y - (corner.y * (next.height - frame.height)) / 2,
  };
  return { frame: next, offset: limitOffset(moved, next, picture) };
}

export interface Margins {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

/** What is to be filled on each side of the picture. */
export function marginsOf({ picture, frame, offset }: OutpaintLayout): Margins {
  const left = Math.max(0, (frame.width - picture.width) / 2 + offset.x);
  const top = Math.max(0, (frame.height - picture.height) / 2 + offset.y);
  return {
    left,
    top,
    right: Math.max(0, frame.width - picture.width - left),
    bottom: Math.max(0, frame.height - picture.height - top),
  };
}

/** The size of the frame in pixels of the picture itself. */
export function outpaintedSize({ picture, frame }: OutpaintLayout, natural: Size): Size {
  return {
    width: Math.max(1, Math.round((frame.width / picture.width) * natural.width)),
    height: Math.max(1, Math.round((frame.height / picture.height) * natural.height)),
  };
}
