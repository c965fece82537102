import type { TextSource } from "../text-source";

export default {
  "flowDesigner.convertToSubflowFailed": {
    en: "Convert to Subflow failed: {{error}}",
    zh: "转换为子流失败：{{error}}",
  },
  "flowDesigner.slotNotAllowed": { en: "Slot node is not allowed here.", zh: "此处不能添加插槽节点。" },
  "flowDesigner.manifestNotFound": { en: "Workflow manifest file not found", zh: "未找到工作流的清单文件" },
} as const satisfies TextSource;
