/*
 * Labels a desktop application's menu in English and Chinese: the application's own entries, then
 * editing, view and window.
 */
import type { TextSource } from "../../text-source";

/**
 * The keys are bare names without a prefix, and their spelling is uneven: togglefullscreen is all
 * lowercase beside toggleDevTools. A lookup needs exactly these forms.
 */
export default {
  about: { en: "About ZAVIK AI", zh: "关于 ZAVIK AI" },
  services: { en: "Services", zh: "服务" },
  hide: { en: "Hide ZAVIK AI", zh: "隐藏 ZAVIK AI" },
  hideOthers: { en: "Hide Others", zh: "隐藏其他" },
  unhide: { en: "Show All", zh: "全部显示" },
  quit: { en: "Quit ZAVIK AI", zh: "退出 ZAVIK AI" },
  edit: { en: "Edit", zh: "编辑" },
  view: { en: "View", zh: "显示" },
  reload: { en: "Reload", zh: "重新加载" },
  toggleDevTools: { en: "Developer Tools", zh: "开发者工具" },
  resetZoom: { en: "Actual Size", zh: "实际大小" },
  zoomIn: { en: "Zoom In", zh: "放大" },
  zoomOut: { en: "Zoom Out", zh: "缩小" },
  togglefullscreen: { en: "Full Screen", zh: "全屏幕" },
  window: { en: "Window", zh: "窗口" },
  minimize: { en: "Minimize", zh: "最小化" },
  close: { en: "Close Window", zh: "关闭窗口" },
} as const satisfies TextSource;
