import type { TextSource } from "../text-source";

export default {
  "jol.cannotConnect.title": { en: "Cannot connect", zh: "无法连接" },
  "jol.cannotConnect.description": {
    en: "The remote workspace cannot be reached. Check your network and try again.",
    zh: "无法访问远程工作区，请检查网络后重试。",
  },
  "jol.notConnected.title": { en: "Not connected", zh: "未连接" },
  "jol.notConnected.description": {
    en: "Select an instance to connect to a remote workspace.",
    zh: "选择一个实例以连接远程工作区。",
  },
  "jol.connecting": { en: "Connecting...", zh: "连接中..." },
  "jol.instanceRefreshing": { en: "Refreshing instances...", zh: "正在刷新实例..." },
  "jol.switchInstance": { en: "Switch instance", zh: "切换实例" },
  "jol.connectToInstance": { en: "Connect to instance", zh: "连接实例" },
  "jol.disconnectInstance": { en: "Disconnect", zh: "断开连接" },
  "jol.selectInstance": { en: "Select an instance", zh: "选择一个实例" },
  "jol.online": { en: "Online", zh: "在线" },
  "jol.offline": { en: "Offline", zh: "离线" },
  "jol.selected": { en: "{{count}} selected", zh: "已选择 {{count}} 项" },
  "jol.allSelected": { en: "All {{count}} selected", zh: "已全选 {{count}} 项" },
  "jol.unselect": { en: "Clear selection", zh: "取消选择" },
  "jol.uptime": { en: "Up for {{uptime}}", zh: "已运行 {{uptime}}" },
  "jol.noInstance.title": { en: "No instances", zh: "暂无实例" },
  "jol.noInstance.description": {
    en: "Instances that others share with you appear here.",
    zh: "他人与你共享的实例会显示在这里。",
  },
  "jol.deleteInvitation.title": { en: "Delete Invitations", zh: "删除邀请" },
  "jol.deleteInvitation.description": {
    en: "Deleted invitations can no longer be used to join.",
    zh: "删除后，他人将无法再通过这些邀请加入。",
  },
  "jol.deleteInvitation.notDeleted": {
    en: "{{count}} invitations could not be deleted",
    zh: "{{count}} 个邀请删除失败",
  },
  "jol.timeout.title": { en: "Connection timed out", zh: "连接超时" },
  "jol.timeout.description": {
    en: "The remote workspace did not respond. Please try again.",
    zh: "远程工作区没有响应，请重试。",
  },
} as const satisfies TextSource;
