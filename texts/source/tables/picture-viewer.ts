import type { TextSource } from "../../text-source";

/** What one can do with pictures that fill the window. */
export default {
  viewer: { en: "Pictures", zh: "图片" },
  previous: { en: "Previous picture", zh: "上一张" },
  next: { en: "Next picture", zh: "下一张" },
  zoomIn: { en: "Zoom in", zh: "放大" },
  zoomOut: { en: "Zoom out", zh: "缩小" },
  turnLeft: { en: "Rotate left", zh: "向左旋转" },
  turnRight: { en: "Rotate right", zh: "向右旋转" },
} as const satisfies TextSource;
