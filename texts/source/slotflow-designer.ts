/*
 * Explains in English and Chinese why a slot's flow can't be opened, or why a slot node can't be
 * placed here.
 */
import type { TextSource } from "../text-source";

export default {
  "slotflowDesigner.slotNotAllowed": { en: "Slot node is not allowed here.", zh: "此处不能添加插槽节点。" },
  "slotflowDesigner.notFlowLike": { en: "This slot has no flow of its own", zh: "此插槽没有自己的插槽流" },
  "slotflowDesigner.manifestNotFound": {
    en: "Slot flow manifest file not found",
    zh: "未找到插槽流的清单文件",
  },
} as const satisfies TextSource;
