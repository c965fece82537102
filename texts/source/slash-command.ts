/*
 * Names the commands for creating and editing an agent, in both languages. A description shares
 * its command's key plus ".description", so the two are renamed together.
 */
import type { TextSource } from "../text-source";

export default {
  "slashCommand.create-agent": { en: "Create agent", zh: "创建智能体" },
  "slashCommand.create-agent.description": {
    en: "Create an agent from a description",
    zh: "通过描述创建一个智能体",
  },
  "slashCommand.edit-agent": { en: "Edit agent", zh: "编辑智能体" },
  "slashCommand.edit-agent.description": { en: "Change one of your agents", zh: "修改你的某个智能体" },
} as const satisfies TextSource;
