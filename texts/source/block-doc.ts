import type { TextSource } from "../text-source";

export default {
  "blockDoc.inputs": { en: "Inputs", zh: "输入" },
  "blockDoc.outputs": { en: "Outputs", zh: "输出" },
  "blockDoc.description": { en: "Description", zh: "描述" },
  "blockDoc.noNodeSelected": { en: "No node selected", zh: "未选择节点" },
  "blockDoc.noDescription": { en: "No description provided.", zh: "暂无描述。" },
  "blockDoc.slots": { en: "Slots", zh: "插槽" },
  "blockDoc.back": { en: "Back", zh: "返回" },
  "blockDoc.manageConnector": { en: "Manage {{provider}} connection", zh: "管理 {{provider}} 连接" },
  "blockDoc.currentLang": { en: "Language", zh: "语言" },
  "blockDoc.lang.zh-CN": { en: "Chinese", zh: "中文" },
  "blockDoc.lang.en": { en: "English", zh: "英文" },
} as const satisfies TextSource;
