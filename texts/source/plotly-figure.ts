/*
 * Words a chart preview in English and Chinese: the fallback title, the export menu with its
 * formats and scales, and the messages on rendering and exporting. Success and failure of an
 * export each have two texts, one with the scale and one without.
 */
import type { TextSource } from "../text-source";

/**
 * In the AtScale texts the x stands after {{scale}}, so the value is a bare number: PNG and 2 give
 * "Exported PNG image (2x)", while the label "2x" would give "2xx". The texts without a scale suit
 * exports where none applies.
 */
export default {
  "plotlyFigure.untitled": { en: "Chart preview", zh: "图表预览" },
  "plotlyFigure.toolbar.exportImage": { en: "Export image", zh: "导出图片" },
  "plotlyFigure.toolbar.exportPng": { en: "Export PNG", zh: "导出 PNG" },
  "plotlyFigure.toolbar.exportSvg": { en: "Export SVG", zh: "导出 SVG" },
  "plotlyFigure.toolbar.exportJpeg": { en: "Export JPEG", zh: "导出 JPEG" },
  "plotlyFigure.toolbar.exportWebp": { en: "Export WEBP", zh: "导出 WEBP" },
  "plotlyFigure.toolbar.scale1x": { en: "1x", zh: "1x" },
  "plotlyFigure.toolbar.scale2x": { en: "2x", zh: "2x" },
  "plotlyFigure.toolbar.scale3x": { en: "3x", zh: "3x" },
  "plotlyFigure.messages.renderFigureFailed": { en: "Failed to render chart", zh: "图表渲染失败" },
  "plotlyFigure.messages.loadChartRendererFailed": {
    en: "Failed to load chart renderer",
    zh: "图表组件加载失败",
  },
  "plotlyFigure.messages.chartNotReady": {
    en: "Chart is still loading. Try again in a moment.",
    zh: "图表仍在加载，请稍后再试。",
  },
  "plotlyFigure.messages.doubleClickToZoomBack": {
    en: "Double-click to zoom back out",
    zh: "双击可恢复缩放",
  },
  "plotlyFigure.messages.exportedFigure": { en: "Exported {{format}} image", zh: "已导出 {{format}} 图片" },
  "plotlyFigure.messages.exportedFigureAtScale": {
    en: "Exported {{format}} image ({{scale}}x)",
    zh: "已导出 {{format}} 图片（{{scale}}x）",
  },
  "plotlyFigure.messages.exportFigureFailed": {
    en: "Failed to export {{format}} image",
    zh: "导出 {{format}} 图片失败",
  },
  "plotlyFigure.messages.exportFigureFailedAtScale": {
    en: "Failed to export {{format}} image ({{scale}}x)",
    zh: "导出 {{format}} 图片失败（{{scale}}x）",
  },
} as const satisfies TextSource;
