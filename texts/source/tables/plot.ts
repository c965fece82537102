import type { TextSource } from "../../text-source";

/** The plot renderer's own texts: it looks them up by their English wording. */
export default {
  "Click to enter Plot title": { en: "Click to enter Plot title", zh: "点击输入图表标题" },
  "Click to enter Plot subtitle": { en: "Click to enter Plot subtitle", zh: "点击输入图表副标题" },
  "Click to enter X axis title": { en: "Click to enter X axis title", zh: "点击输入 X 轴标题" },
  "Click to enter Y axis title": { en: "Click to enter Y axis title", zh: "点击输入 Y 轴标题" },
  "Download plot as a png": { en: "Download plot as a png", zh: "下载为 PNG 图片" },
  "Show closest data on hover": { en: "Show closest data on hover", zh: "悬停时显示最近数据" },
  "Compare data on hover": { en: "Compare data on hover", zh: "悬停时比较数据" },
  Zoom: { en: "Zoom", zh: "缩放" },
  Pan: { en: "Pan", zh: "平移" },
  "Box Select": { en: "Box Select", zh: "框选" },
  "Lasso Select": { en: "Lasso Select", zh: "套索选择" },
  "Zoom in": { en: "Zoom in", zh: "放大" },
  "Zoom out": { en: "Zoom out", zh: "缩小" },
  Autoscale: { en: "Autoscale", zh: "自动缩放" },
  "Reset axes": { en: "Reset axes", zh: "重置坐标轴" },
  "Produced with Plotly.js": { en: "Produced with Plotly.js", zh: "由 Plotly.js 生成" },
} as const satisfies TextSource;
