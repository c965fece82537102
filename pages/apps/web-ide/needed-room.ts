/** In pixels. */
export const projectListWidth = 200;
const runPanelWidth = 400;
/** The least that people can work on: a node and where its links lead. Lists fold before it gets narrower. */
const canvasWidth = 600;

interface Beside {
  /** How wide the list of blocks is, where it shows. */
  readonly side: number;
  readonly isRunOpen: boolean;
}

/** How much room a project needs with what stands beside its canvas. */
export function neededRoom({ side, isRunOpen }: Beside): number {
  return side + canvasWidth + (isRunOpen ? runPanelWidth : 0);
}
