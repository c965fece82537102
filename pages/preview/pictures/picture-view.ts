/** How a picture lies on its stage. */
export interface PictureView {
  /** 1 shows it whole. */
  readonly scale: number;
  /** Quarters of a turn, clockwise. */
  readonly turns: number;
  /** How far its middle is from the stage's. */
  readonly x: number;
  readonly y: number;
}

export const wholePicture: PictureView = { scale: 1, turns: 0, x: 0, y: 0 };

const largestScale = 20;

/** Zooms, while what is under `point`, seen from the middle of the stage, stays there. */
export function zoomPicture(view: PictureView, factor: number, point = { x: 0, y: 0 }): PictureView {
  const scale = Math.min(Math.max(view.scale * factor, 1), largestScale);
  if (scale === 1) return { ...wholePicture, turns: view.turns };
  const change = scale / view.scale;
  return {
    ...view,
    scale,
    x: point.x - (point.x - view.x) * change,
    y: point.y - (point.y - view.y) * change,
  };
}
