/*
 * Holds the wording for both sides of an invitation. The one who invites sees the code, its link,
 * how many uses are left and who has redeemed it; the one who is invited goes from checking the
 * code through signing in to a claimed, refused or already claimed reward. A third group, under
 * "selfInvitation", is for users who open their own link. Most states come as a title with a
 * description beside it, so a new state usually needs two keys.
 */
import type { TextSource } from "../text-source";

/**
 * The terms of the offer are written into the sentences, not passed in: 5 friends, 1 credit, about
 * 22 images, 1 month. They recur in description, the acceptSuccess texts,
 * selfInvitationHeroDescription and selfInvitationUsedUpDescription, so a change of terms has to
 * reach all of these in both languages. codeStatus does take its numbers and calculates nothing:
 * used 2, total 5 and remaining 3 read "2 / 5 uses redeemed · 3 left". The two WithBalance texts
 * need a {{balance}}; their plain counterparts serve where none is at hand.
 */
export default {
  "creditInvite.acceptedAt": { en: "Accepted {{date}}", zh: "{{date}} 接受" },
  "creditInvite.acceptFailedDescription": {
    en: "The invitation code may be unavailable or already fully used. Check the link and try again.",
    zh: "邀请码可能不可用，或次数已用完。请检查链接后重试。",
  },
  "creditInvite.acceptFailedTitle": { en: "Could not claim this reward", zh: "领取失败" },
  "creditInvite.acceptSuccessDescription": {
    en: "1 general credit has been added to your account. It is valid for 1 month.",
    zh: "1 个通用额度已到账，有效期 1 个月。",
  },
  "creditInvite.acceptSuccessTitle": { en: "Reward claimed", zh: "领取成功" },
  "creditInvite.acceptSuccessWithBalance": {
    en: "1 general credit has been added to your account. You now have {{balance}} credits available.",
    zh: "1 个通用额度已到账，当前可用额度为 {{balance}}。",
  },
  "creditInvite.activationDescription": {
    en: "Create an account with this invitation to start using ZAVIK.",
    zh: "通过此邀请创建账号，即可开始使用 ZAVIK。",
  },
  "creditInvite.activationTitle": { en: "You are invited to ZAVIK", zh: "你已受邀加入 ZAVIK" },
  "creditInvite.alreadyAcceptedDescription": {
    en: "Each account can claim an invitation reward once.",
    zh: "每个账号只能领取一次邀请奖励。",
  },
  "creditInvite.alreadyAcceptedTitle": { en: "Invitation reward already claimed", zh: "已领取过邀请奖励" },
  "creditInvite.alreadyAcceptedWithBalance": {
    en: "Each account can claim an invitation reward once. You currently have {{balance}} credits available.",
    zh: "每个账号只能领取一次邀请奖励，当前可用额度为 {{balance}}。",
  },
  "creditInvite.brandTitle": { en: "ZAVIK", zh: "ZAVIK" },
  "creditInvite.badge": { en: "Referral bonus", zh: "拉新福利" },
  "creditInvite.checkingDescription": {
    en: "We are checking this invitation and preparing your reward.",
    zh: "正在检查此邀请并准备你的奖励。",
  },
  "creditInvite.checkingTitle": { en: "Checking invitation", zh: "正在检查邀请" },
  "creditInvite.codeLabel": { en: "Invitation code", zh: "邀请码" },
  "creditInvite.codeStatus": {
    en: "{{used}} / {{total}} uses redeemed · {{remaining}} left",
    zh: "已使用 {{used}} / {{total}} 次 · 剩余 {{remaining}} 次",
  },
  "creditInvite.copyCode": { en: "Copy code", zh: "复制邀请码" },
  "creditInvite.copyCodeSuccess": { en: "Invitation code copied", zh: "邀请码已复制" },
  "creditInvite.copyFailed": { en: "Failed to copy invite link", zh: "复制失败" },
  "creditInvite.copyLink": { en: "Copy invite link", zh: "复制邀请链接" },
  "creditInvite.copySuccess": { en: "Invite link copied", zh: "邀请链接已复制" },
  "creditInvite.description": {
    en: "Share one code with up to 5 friends. After a friend signs up with it, both of you get 1 credit, about 22 images, valid for 1 month.",
    zh: "一个邀请码最多可分享给 5 位好友。好友用它注册后，双方各得 1 个额度，约可生成 22 张图片，有效期 1 个月。",
  },
  "creditInvite.emptyRecords": {
    en: "No one has redeemed this invitation code yet.",
    zh: "还没有人使用此邀请码。",
  },
  "creditInvite.goToChat": { en: "Go to chat", zh: "去聊天" },
  "creditInvite.invalidLinkDescription": {
    en: "This invitation code is invalid or has no redemptions left.",
    zh: "此邀请码无效或次数已用完。",
  },
  "creditInvite.invalidLinkTitle": { en: "Invitation unavailable", zh: "邀请不可用" },
  "creditInvite.loadFailed": { en: "Could not load invitation code", zh: "邀请码加载失败" },
  "creditInvite.loading": { en: "Loading invitation records...", zh: "正在加载邀请记录..." },
  "creditInvite.loadingShort": { en: "Loading...", zh: "加载中..." },
  "creditInvite.missingInvitationDescription": {
    en: "The invitation code is missing. Open the complete invitation link to claim this reward.",
    zh: "缺少邀请码，请打开完整的邀请链接领取奖励。",
  },
  "creditInvite.navTitle": { en: "Referral bonus", zh: "拉新福利" },
  "creditInvite.openIOSApp": { en: "Open in ZAVIK app", zh: "在 ZAVIK app 中打开" },
  "creditInvite.openIOSAppDescription": {
    en: "If the app is installed, it will open this invite and keep the code through login.",
    zh: "如已安装 app，将直接打开此邀请，登录后邀请码仍会保留。",
  },
  "creditInvite.records": { en: "Invite records", zh: "邀请记录" },
  "creditInvite.recordsDescription": {
    en: "View friends who have redeemed your invitation code.",
    zh: "查看使用过你的邀请码的好友。",
  },
  "creditInvite.recordsTitle": { en: "Invitation redemptions", zh: "邀请码使用记录" },
  "creditInvite.readyDescription": {
    en: "Log in or create an account to claim this invitation reward.",
    zh: "登录或创建账号，即可领取此邀请奖励。",
  },
  "creditInvite.readyTitle": { en: "Invitation ready", zh: "邀请已准备好" },
  "creditInvite.refresh": { en: "Refresh", zh: "刷新" },
  "creditInvite.remainingRedemptions": { en: "Redemptions left", zh: "剩余次数" },
  "creditInvite.registerNow": { en: "Register now", zh: "立即注册" },
  "creditInvite.retry": { en: "Try again", zh: "重试" },
  "creditInvite.rewardSummary": { en: "Referral reward summary", zh: "拉新福利概览" },
  "creditInvite.shareUnavailable": {
    en: "This invitation code has no redemptions left.",
    zh: "此邀请码的次数已用完。",
  },
  "creditInvite.selfInvitationHeroDescription": {
    en: "Share this link with friends. After a friend signs up with it, both of you get 1 general credit.",
    zh: "将此链接分享给好友。好友通过它注册后，双方各得 1 个通用额度。",
  },
  "creditInvite.selfInvitationHeroTitle": { en: "This is your invite link", zh: "这是你的邀请链接" },
  "creditInvite.selfInvitationReadyTitle": {
    en: "Your invitation code is ready to share",
    zh: "你的邀请码可以分享了",
  },
  "creditInvite.selfInvitationUsedUpDescription": {
    en: "This invitation code has already been used 5 times. New friends cannot claim rewards from this link right now.",
    zh: "此邀请码已被使用 5 次，新的好友暂时无法通过此链接领取奖励。",
  },
  "creditInvite.selfInvitationUsedUpTitle": {
    en: "Your invitation slots are used up",
    zh: "你的邀请名额已用完",
  },
  "creditInvite.title": { en: "Invite friends with your code", zh: "用邀请码邀请好友" },
  "creditInvite.topbarLabel": { en: "Bonus", zh: "送额度" },
  "creditInvite.usedRedemptions": { en: "Redeemed", zh: "已用次数" },
  "creditInvite.viewUsage": { en: "View credit usage", zh: "查看用量" },
} as const satisfies TextSource;
