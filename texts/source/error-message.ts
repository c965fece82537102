/*
 * Puts kinds of failure into sentences for the user, in English and Chinese. They tell what went
 * wrong and, where the user can do something about it, what to try next. No text here has a
 * placeholder, so each can be shown as it stands.
 */
import type { TextSource } from "../text-source";

/**
 * Neighbouring entries differ in the step they suggest, so they can't be swapped freely. signedOut
 * asks for a new sign-in, while notAllowed offers no step, since the account itself lacks the
 * right. serviceFailed advises trying later, and refused does not. noRoom states that nothing was
 * added, so it is true only where the workflow has been left as it was.
 */
export default {
  "errorMessage.paymentRequired": {
    en: "Your account balance is insufficient. Please recharge and try again.",
    zh: "当前账户余额不足，请先充值后再试。",
  },
  "errorMessage.noConnection": {
    en: "There is no connection to the service. Check your network and try again.",
    zh: "无法连接到服务，请检查网络后重试。",
  },
  "errorMessage.signedOut": {
    en: "You are no longer signed in. Sign in and try again.",
    zh: "登录已失效，请重新登录后再试。",
  },
  "errorMessage.notAllowed": {
    en: "This account is not allowed to do this.",
    zh: "当前账号没有权限执行此操作。",
  },
  "errorMessage.notFound": {
    en: "This could not be found. It may have been deleted.",
    zh: "未找到相关内容，可能已被删除。",
  },
  "errorMessage.tooManyRequests": {
    en: "There were too many requests. Wait a moment and try again.",
    zh: "请求过于频繁，请稍后再试。",
  },
  "errorMessage.serviceFailed": {
    en: "The service has a problem at the moment. Try again later.",
    zh: "服务暂时出现问题，请稍后再试。",
  },
  "errorMessage.refused": {
    en: "The service could not do this.",
    zh: "服务无法完成此操作。",
  },
  "errorMessage.unreadableFile": {
    en: "The file can't be read. It may have been changed, moved or deleted. Choose it again.",
    zh: "无法读取该文件，它可能已被修改、移动或删除，请重新选择。",
  },
  "errorMessage.noRoom": {
    en: "Nothing was added: this workflow would become too long to be opened again.",
    zh: "未添加：添加后工作流内容过多，将无法再次打开。",
  },
  "errorMessage.diskFull": {
    en: "There is no space left on this machine. Free some and try again.",
    zh: "本机存储空间不足，请清理后重试。",
  },
  "errorMessage.programFault": {
    en: "Something went wrong in the application. Try again, or refresh the page.",
    zh: "应用出现错误，请重试或刷新页面。",
  },
  "errorMessage.notLoaded": {
    en: "This part of the application could not be loaded. Refresh the page and try again.",
    zh: "此功能加载失败，请刷新页面后重试。",
  },
  "errorMessage.impossibleHere": {
    en: "This window can't do that. The installed application can.",
    zh: "此窗口不支持该操作，请使用安装版应用。",
  },
} as const satisfies TextSource;
