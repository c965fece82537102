import type { TextSource } from "../../text-source";

/** What the chat itself writes into a conversation, or asks the model for. */
export default {
  newChat: { en: "New Chat", zh: "新对话" },
  paymentRequired: {
    en: "Your account balance is insufficient. Please recharge and try again.",
    zh: "当前账户余额不足，请先充值后再试。",
  },
  conversationGone: {
    en: "This chat doesn't exist any more. You can send your message in a new one.",
    zh: "此对话已不存在。你可以在新对话中发送这条消息。",
  },
  /** Stands in the place of a message that is sent once more because its images have failed. */
  retryImages: { en: "Try generating again", zh: "再次尝试生成" },
  titlePrompt: {
    en: `### Task
Write a concise title of three to five words, with an emoji, that sums up the chat.

### Guidelines
- Name the main theme of the chat.
- Let emojis help to understand the theme, but use no quotation marks or other formatting.
- Write in the chat's main language; for mixed chats, use English.
- Prefer accuracy to creativity.

### Output
Answer with a JSON object whose only key is "title": { "title": "your concise title" }

### Examples
- { "title": "📉 Stock Market Trends" }
- { "title": "🍪 Perfect Chocolate Chip Cookies" }
- { "title": "🎵 Evolution of Music Streaming" }
- { "title": "🏡 Remote Work Tips" }
- { "title": "🤖 AI in Healthcare" }
- { "title": "🎮 Video Game Ideas" }

### Chat history
"""
{{history}}
"""`,
    zh: `### 任务
写一个三到五个字的简洁标题，并带上一个表情符号，概括这段对话。

### 要求
- 点明对话的主题。
- 用表情符号帮助理解主题，不要使用引号或其他格式。
- 使用对话的主要语言；多种语言混用时使用中文。
- 准确优先于创意。

### 输出
用 JSON 对象回答，其中只有 "title" 一个键：{ "title": "简洁的标题" }

### 示例
- { "title": "📉 股市走势" }
- { "title": "🍪 曲奇做法" }
- { "title": "🎵 音乐流媒体" }
- { "title": "🏡 远程办公" }
- { "title": "🤖 智能医疗" }
- { "title": "🎮 游戏创意" }

### 对话记录
"""
{{history}}
"""`,
  },
} as const satisfies TextSource;
