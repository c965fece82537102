/*
 * Holds the wording around the web chat: signing in and out, navigation, app downloads,
 * sub-conversations and the reasons why one can't be opened, a guide for connecting an outside
 * agent, and the catalogue of built-in skills. The dotted parts of a key group the texts of one
 * such area. In the catalogue the part after "skills." is the hyphenated id of a skill, and each
 * id has a title and a description, so a new skill needs both entries and a renamed one needs both
 * keys changed. Placeholders carry the same names in both languages.
 */
import type { TextSource } from "../text-source";

/**
 * loginContent is a sentence with two gaps, {{terms}} and {{privacy}}; the names of the two
 * documents have keys of their own, so each language can place them where its grammar wants them.
 * usePrompt ends with a space in both languages, which lets further words follow directly.
 * agentPrompt is meant to be pasted: its \n are real line breaks, {{productSite}} is the start of
 * the guide's address, and the commands have to stay the same in both languages. A change to the
 * run of X has to be made in both as well, because either text may be the one shown.
 */
export default {
  "chatWeb.login": { en: "Login / Register", zh: "登录 / 注册" },
  "chatWeb.loginOnly": { en: "Login", zh: "登录" },
  "chatWeb.loginLoading": { en: "Logging in...", zh: "登录中..." },
  "chatWeb.signUp": { en: "Sign Up", zh: "注册" },
  "chatWeb.signUpLoading": { en: "Signing up...", zh: "注册中..." },
  "chatWeb.sessionEnded": {
    en: "Your sign-in has expired. What you have written is still here.",
    zh: "登录已过期，你写的内容都还在。",
  },
  "chatWeb.sessionReturn": {
    en: "Continue in the browser, then come back here.",
    zh: "请在浏览器中登录，然后回到这里。",
  },
  "chatWeb.sessionFailed": {
    en: "Signing in failed. Please try again.",
    zh: "登录失败，请重试。",
  },
  "chatWeb.logOut": { en: "Log Out", zh: "退出登录" },
  "chatWeb.logOutLoading": { en: "Logging out...", zh: "退出登录中..." },
  "chatWeb.logOutFailed": {
    en: "Logging out failed, so you are still signed in. Please try again.",
    zh: "退出登录失败，你仍处于登录状态，请重试。",
  },
  "chatWeb.loginContent": {
    en: "By continuing, you agree to our {{terms}} and {{privacy}}.",
    zh: "继续即代表你已阅读并同意{{terms}}和{{privacy}}。",
  },
  "chatWeb.terms": { en: "User Agreement", zh: "用户协议" },
  "chatWeb.privacy": { en: "Privacy Policy", zh: "隐私政策" },
  "chatWeb.notFound": { en: "Page Not Found", zh: "页面未找到" },
  "chatWeb.notFoundContent": {
    en: "Sorry, the page you visited does not exist",
    zh: "抱歉，您访问的页面不存在",
  },
  "chatWeb.gotoHome": { en: "Go to Home Page", zh: "返回首页" },
  "chatWeb.gotoChat": { en: "Go to Chat", zh: "前往聊天" },
  "chatWeb.navChat": { en: "Chat", zh: "聊天" },
  "chatWeb.navApplet": { en: "Applets", zh: "小应用" },
  "chatWeb.navSecrets": { en: "Secrets", zh: "密钥管理" },
  "chatWeb.settings": { en: "Settings", zh: "设置" },
  "chatWeb.contact": { en: "Contact Us", zh: "联系我们" },
  "chatWeb.usageLeft": { en: "Credits left", zh: "剩余额度" },
  "chatWeb.loading": { en: "Loading...", zh: "加载中..." },
  "chatWeb.unimplemented": { en: "Not available yet", zh: "暂未开放" },
  "chatWeb.defaultChatTitle": { en: "New Chat", zh: "新对话" },
  "chatWeb.downloadApp": { en: "Download app", zh: "下载应用" },
  "chatWeb.downloadDesktopApp": { en: "Download desktop app", zh: "下载桌面端" },
  "chatWeb.mobileEditorUnsupported": {
    en: "The full editor is not available on mobile yet. Continue in chat or switch to a larger screen.",
    zh: "移动端暂不支持完整编辑器。你可以继续聊天，或换用更大的屏幕。",
  },
  "chatWeb.downloadMobileApp.entry": { en: "iOS", zh: "iOS" },
  "chatWeb.downloadMobileApp.title": { en: "iPhone / iPad app", zh: "iPhone / iPad 应用" },
  "chatWeb.downloadMobileApp.description": {
    en: "Available for iPhone and iPad. Check task progress, save results, and share them.",
    zh: "支持 iPhone 和 iPad，可随时查看任务进度、保存并分享结果。",
  },
  "chatWeb.downloadMobileApp.qrCaption": { en: "Scan to open App Store", zh: "扫码打开 App Store" },
  "chatWeb.downloadMobileApp.openAppStore": { en: "Open App Store", zh: "打开 App Store" },
  "chatWeb.downloadMobileApp.openIpadStore": { en: "iPad page", zh: "iPad 页面" },
  "chatWeb.downloadMobileApp.copyLink": { en: "Copy link", zh: "复制链接" },
  "chatWeb.subConversation": { en: "Sub-conversation", zh: "子对话" },
  "chatWeb.subConversationEmpty": { en: "No sub-conversations", zh: "暂无子对话" },
  "chatWeb.chartSubConversation": { en: "Chart conversation", zh: "图表对话" },
  "chatWeb.workflowSubConversation": { en: "Workflow conversation", zh: "工作流对话" },
  "chatWeb.subConversationConversationId": { en: "Conversation ID", zh: "对话 ID" },
  "chatWeb.subConversationTypeChart": { en: "Chart", zh: "图表" },
  "chatWeb.subConversationTypeFlow": { en: "Workflow", zh: "工作流" },
  "chatWeb.subConversationRestoreUnavailable": {
    en: "This sub-conversation can't be opened",
    zh: "无法打开此子对话",
  },
  "chatWeb.subConversationRestoreMissingType": {
    en: "The conversation doesn't say what it belongs to.",
    zh: "此对话缺少类型信息。",
  },
  "chatWeb.subConversationRestoreMissingProjectId": {
    en: "The conversation's workflow project is missing.",
    zh: "此对话缺少对应的工作流项目。",
  },
  "chatWeb.subConversationRestoreMissingFigureId": {
    en: "The conversation's chart is missing.",
    zh: "此对话缺少对应的图表。",
  },
  "chatWeb.subConversationRestoreUnsupportedType": {
    en: 'Conversations of the type "{{type}}" can\'t be opened here.',
    zh: "此处无法打开“{{type}}”类型的对话。",
  },
  "chatWeb.imageGuide.title": { en: "Connect ZAVIK to your Agent", zh: "将 ZAVIK 接入你的智能体" },
  "chatWeb.imageGuide.subtitle": {
    en: "Let your own agent make images with the skills of ZAVIK.",
    zh: "让你自己的智能体也能使用 ZAVIK 的生图技能。",
  },
  "chatWeb.imageGuide.promptTitle": { en: "Copy to your Agent", zh: "复制给你的智能体" },
  "chatWeb.imageGuide.promptDescription": {
    en: "After pasting, the Agent will install the CLI, sign in, and enable ZAVIK capabilities.",
    zh: "粘贴后，智能体会安装命令行工具、完成登录并启用 ZAVIK 的能力。",
  },
  "chatWeb.imageGuide.regenerate": { en: "Regenerate", zh: "重新生成" },
  "chatWeb.imageGuide.fetchFailed": { en: "Failed to create session token", zh: "会话令牌创建失败" },
  "chatWeb.imageGuide.loginRequired": {
    en: "Sign in before generating a session token.",
    zh: "请先登录，再生成会话令牌。",
  },
  "chatWeb.imageGuide.loadingToken": { en: "Generating session token...", zh: "正在生成会话令牌..." },
  "chatWeb.imageGuide.empty": { en: "No session token available.", zh: "暂无可用的会话令牌。" },
  // The session token takes the place of the fifteen X.
  "chatWeb.imageGuide.agentPrompt": {
    en: 'Set up the ZAVIK command-line tool for me, step by step:\n\n1. Read the install guide: {{productSite}}/docs/cli/install.md\n\n2. Check whether the `zavik` command is there. If it is missing, install it as the guide says.\n\n3. Run `zavik --version` and make sure that it answers.\n\n4. Sign in with this session token: `zavik login --session-token XXXXXXXXXXXXXXX`\n\n5. Install the skills for image generation and ecommerce images:\n`zavik skills install image-generation ecommerce-images`\n\n6. Check that everything works: generate a test image with the prompt "A ceramic cup on a wooden table, soft morning light" and show it to me.',
    zh: "请帮我一步步配置 ZAVIK 命令行工具：\n\n1. 阅读安装指南：{{productSite}}/docs/cli/install.md\n\n2. 检查 `zavik` 命令是否存在；如果没有，请按照指南安装。\n\n3. 运行 `zavik --version`，确认能正常输出版本号。\n\n4. 使用以下会话令牌登录：`zavik login --session-token XXXXXXXXXXXXXXX`\n\n5. 安装生图和电商图片技能：\n`zavik skills install image-generation ecommerce-images`\n\n6. 验证是否可用：用提示词“木桌上的一只陶瓷杯，柔和的晨光”生成一张测试图片并展示给我。",
  },
  "chatWeb.builtInSkills.catalogKicker": { en: "Included modules", zh: "内置模块" },
  "chatWeb.builtInSkills.catalogTitle": {
    en: "Pick a skill by production intent.",
    zh: "按创作目的选择技能。",
  },
  "chatWeb.builtInSkills.enabled": { en: "Enabled", zh: "已启用" },
  "chatWeb.builtInSkills.disabled": { en: "Disabled", zh: "已停用" },
  "chatWeb.builtInSkills.toggleAriaLabel": { en: "Toggle {{name}}", zh: "启用或停用 {{name}}" },
  "chatWeb.builtInSkills.usageHint": {
    en: "When enabled, Agent can choose this skill automatically during chat. Click a card to use that skill explicitly in the next turn.",
    zh: "启用后，智能体会在聊天中自动选用此技能。点击卡片，可在下一条消息中指定使用该技能。",
  },
  "chatWeb.builtInSkills.usePrompt": { en: 'Use the "{{title}}" skill: ', zh: "使用“{{title}}”技能： " },
  "chatWeb.builtInSkills.category.image": { en: "Images", zh: "图片" },
  "chatWeb.builtInSkills.category.commerce": { en: "Ecommerce", zh: "电商" },
  "chatWeb.builtInSkills.category.workflow": { en: "Workflow", zh: "工作流" },
  "chatWeb.builtInSkills.skills.image-generator.title": { en: "Image Generator", zh: "图片生成" },
  "chatWeb.builtInSkills.skills.image-generator.description": {
    en: "Create and edit images from a description.",
    zh: "根据描述生成或编辑图片。",
  },
  "chatWeb.builtInSkills.skills.ecommerce-main-images.title": { en: "Ecommerce Main Images", zh: "电商主图" },
  "chatWeb.builtInSkills.skills.ecommerce-main-images.description": {
    en: "Make clean main images that put the product first.",
    zh: "制作突出商品的干净主图。",
  },
  "chatWeb.builtInSkills.skills.ecommerce-background-replace-images.title": {
    en: "Ecommerce Background Replacement",
    zh: "电商背景替换",
  },
  "chatWeb.builtInSkills.skills.ecommerce-background-replace-images.description": {
    en: "Put a new background behind the product.",
    zh: "为商品更换新的背景。",
  },
  "chatWeb.builtInSkills.skills.ecommerce-scene-images.title": {
    en: "Ecommerce Scene Images",
    zh: "电商场景图",
  },
  "chatWeb.builtInSkills.skills.ecommerce-scene-images.description": {
    en: "Show the product in a fitting everyday scene.",
    zh: "把商品放进合适的生活场景。",
  },
  "chatWeb.builtInSkills.skills.ecommerce-marketing-poster-images.title": {
    en: "Ecommerce Marketing Posters",
    zh: "电商营销海报",
  },
  "chatWeb.builtInSkills.skills.ecommerce-marketing-poster-images.description": {
    en: "Design posters for sales and campaigns.",
    zh: "为促销和活动设计海报。",
  },
  "chatWeb.builtInSkills.skills.ecommerce-selling-point-images.title": {
    en: "Ecommerce Selling Point Images",
    zh: "电商卖点图",
  },
  "chatWeb.builtInSkills.skills.ecommerce-selling-point-images.description": {
    en: "Explain what makes the product special.",
    zh: "用画面讲清商品的卖点。",
  },
  "chatWeb.builtInSkills.skills.ecommerce-detail-images.title": {
    en: "Ecommerce Detail Images",
    zh: "电商详情图",
  },
  "chatWeb.builtInSkills.skills.ecommerce-detail-images.description": {
    en: "Show materials, craft and details up close.",
    zh: "展示商品的材质、工艺和细节。",
  },
  "chatWeb.builtInSkills.skills.ecommerce-size-images.title": {
    en: "Ecommerce Size Images",
    zh: "电商尺寸图",
  },
  "chatWeb.builtInSkills.skills.ecommerce-size-images.description": {
    en: "Mark the product's measurements clearly.",
    zh: "清晰标注商品的尺寸。",
  },
  "chatWeb.builtInSkills.skills.ecommerce-use-case-images.title": {
    en: "Ecommerce Use Case Images",
    zh: "电商使用场景图",
  },
  "chatWeb.builtInSkills.skills.ecommerce-use-case-images.description": {
    en: "Show how and where the product is used.",
    zh: "展示商品的使用方式和场合。",
  },
  "chatWeb.builtInSkills.skills.ecommerce-ai-model-images.title": {
    en: "Ecommerce AI Model Images",
    zh: "电商 AI 模特图",
  },
  "chatWeb.builtInSkills.skills.ecommerce-ai-model-images.description": {
    en: "Let an AI model wear or hold the product.",
    zh: "让 AI 模特穿戴或展示商品。",
  },
  "chatWeb.builtInSkills.skills.ecommerce-model-replace-images.title": {
    en: "Ecommerce Model Replacement",
    zh: "电商模特替换",
  },
  "chatWeb.builtInSkills.skills.ecommerce-model-replace-images.description": {
    en: "Swap the model and keep the product as it is.",
    zh: "更换模特，商品保持不变。",
  },
  "chatWeb.builtInSkills.skills.ecommerce-pose-variant-images.title": {
    en: "Ecommerce Pose Variants",
    zh: "电商姿势变化图",
  },
  "chatWeb.builtInSkills.skills.ecommerce-pose-variant-images.description": {
    en: "Get more poses of the same model and product.",
    zh: "为同一模特和商品生成更多姿势。",
  },
  "chatWeb.builtInSkills.skills.ecommerce-product-replace-images.title": {
    en: "Ecommerce Product Replacement",
    zh: "电商商品替换",
  },
  "chatWeb.builtInSkills.skills.ecommerce-product-replace-images.description": {
    en: "Put your product into an existing picture.",
    zh: "把你的商品放进现有图片中。",
  },
} as const satisfies TextSource;
