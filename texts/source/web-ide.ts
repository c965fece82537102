import type { TextSource } from "../text-source";

export default {
  "webIde.title": { en: "Workflow", zh: "工作流" },
  "webIde.rename": { en: "Rename", zh: "重命名" },
  "webIde.delete": { en: "Delete", zh: "删除" },
  "webIde.create": { en: "New Workflow", zh: "新建工作流" },
  "webIde.listEmpty": { en: "No projects yet", zh: "暂无项目" },
  "webIde.listEmptyHint": {
    en: "A workflow does a task in steps that you put together once and run again at any time.",
    zh: "工作流把任务拆成步骤，搭建一次，随时都能再次运行。",
  },
  "webIde.previewEmpty": { en: "Select a project to see it here", zh: "选择一个项目即可在这里查看" },
  "webIde.selectSharedBlock": { en: "Select a shared block", zh: "选择一个共享区块" },
  "webIde.notSaved": { en: "Your changes aren't saved yet. {{error}}", zh: "更改尚未保存。{{error}}" },
  "webIde.deletedElsewhere": { en: "This workflow was deleted elsewhere.", zh: "此工作流已在别处删除。" },
  "webIde.notThere": {
    en: "The workflow of this address isn't there any more.",
    zh: "此地址对应的工作流已不存在。",
  },
  "webIde.stillHere": {
    en: "What you see is still here, and can be kept as a new workflow.",
    zh: "当前显示的内容仍在，可以保留为新的工作流。",
  },
  "webIde.keepAsNew": { en: "Keep as New Workflow", zh: "保留为新工作流" },
  "webIde.noBlocks": { en: "This project has no blocks yet", zh: "此项目还没有区块" },
  "webIde.noBlocksHint": {
    en: "A block holds your steps. Other blocks can use it, too.",
    zh: "区块里放着各个步骤，其他区块也可以使用它。",
  },
  "webIde.newBlock": { en: "New", zh: "新" },
  "webIde.createBlock": { en: "Create Block", zh: "创建区块" },
  "webIde.new": { en: "Create", zh: "创建" },
  "webIde.projectName": { en: "Project name", zh: "项目名称" },
  "webIde.nameEmpty": { en: "Project name cannot be empty", zh: "项目名称不能为空" },
  "webIde.createSuccess": { en: "Project created successfully", zh: "项目创建成功" },
  "webIde.deleteConfirm": {
    en: 'Are you sure you want to delete the project "{{name}}"?',
    zh: "确定要删除项目“{{name}}”吗？",
  },
  "webIde.deleteSuccess": { en: "Project deleted successfully", zh: "项目删除成功" },
  "webIde.renameSuccess": { en: "Project renamed successfully", zh: "项目重命名成功" },
  "webIde.createFailed": { en: "Project creation failed: {{error}}", zh: "项目创建失败：{{error}}" },
  "webIde.noInputs": { en: "This subflow as no inputs.", zh: "此子流没有输入" },
  "webIde.noResult": { en: "The run has ended without a result", zh: "运行已结束，但没有结果" },
  "webIde.noResultHint": {
    en: "Connect a node to the output handles to see here what it gives.",
    zh: "把节点连接到输出端口，就能在这里看到它的结果。",
  },
  "webIde.runBlockFailed": { en: "Failed {{error}}", zh: "运行失败：{{error}}" },
  "webIde.renameFailed": { en: "Rename failed {{error}}", zh: "重命名失败：{{error}}" },
  "webIde.agentEdit": { en: "Agent Edit", zh: "让智能体编辑" },
  "webIde.openAgentEditFailed": {
    en: "Failed to open Agent Edit: {{error}}",
    zh: "无法让智能体编辑：{{error}}",
  },
  "webIde.groupSettings": { en: "Settings", zh: "设置" },
  "webIde.generateSubflow": {
    en: "Create a workflow from the current conversation",
    zh: "根据当前对话创建一个工作流",
  },
  "webIde.dependencies.title": { en: "Dependencies", zh: "依赖" },
  "webIde.dependencies.removePackageContent": {
    en: 'Are you sure you want to remove the dependency "{{name}}" from the project?',
    zh: "确定要从项目中移除依赖“{{name}}”吗？",
  },
  "webIde.dependencies.usedByNodes": {
    en: "These nodes use it and will stop working: {{nodes}}",
    zh: "以下节点正在使用它，移除后将无法运行：{{nodes}}",
  },
  "webIde.details": { en: "Details", zh: "详情" },
} as const satisfies TextSource;
