/*
 * Writes the JSON that a client expects when it asks for a title or for a whole agent. The user's
 * text is cut out of the prompt, its language is determined, and a short title is made from it.
 * The prompt's wording then decides which of the two shapes is returned.
 */
import { languageOf, type ReplyScripts } from "./reply-scripts";

/** Answers the prompts with which clients have titles and agents written; the user's words stand in triple quotes. */
export function generateText(prompt: string, scripts: ReplyScripts): string {
  // Takes what stands between the first two triple quotes, across line breaks and without blanks
  // at the ends. A prompt without such quotes is used whole.
  const text = /"""\s*(.*?)\s*"""/s.exec(prompt)?.[1] ?? prompt;
  // Judged by the user's text alone, since the prompt around it may be in another language.
  const isEnglish = languageOf({ text }) === "en";
  const title = shorten(text);
  // Only a prompt for an agent names this field, so its absence means that a title is wanted. A
  // title from the matching script goes before the shortened text.
  if (!prompt.includes("startMessages")) {
    return JSON.stringify({ title: scripts.choose({ text }).title ?? `💬 ${title}` });
  }
  // Any language other than English gets the Chinese agent.
  return JSON.stringify(
    isEnglish
      ? {
          name: `✨ ${title}`,
          description: `Helps with what you described: ${text}`,
          prompt: [
            `You are an experienced guide for this task: ${text}.`,
            "Begin by finding out what the user already has and what a good result looks like to them. Ask one short question at a time, and only when the answer changes what you do next.",
            "Work in small steps and show each result before you go on. Say plainly what you are sure of and what you guess. When there are several ways, name the two best, with the reason for each, and recommend one.",
            "Write in a warm, direct tone, without jargon. Keep answers short, and end with one clear next step.",
          ].join("\n\n"),
          startMessages: ["What do you need from me to begin?", "Show me a small example first"],
        }
      : {
          name: `✨ ${title}`,
          description: `帮你完成这件事：${text}`,
          prompt: [
            `你是这项任务的资深向导：${text}。`,
            "先了解用户手上已有的内容，以及怎样的结果才算好。每次只问一个简短的问题，并且只在答案会影响下一步时才问。",
            "小步推进，每一步都先给出结果再继续。坦率说明哪些是确定的，哪些是推测。有多种做法时，列出最好的两种和理由，并推荐其中一种。",
            "语气亲切直接，不用术语。回答简短，最后给出一个明确的下一步。",
          ].join("\n\n"),
          startMessages: ["开始之前你需要我提供什么？", "先给我看一个小例子"],
        },
  );
}

/** The first words, or the first characters of a text without blanks. */
function shorten(text: string): string {
  // "Plan a weekend in Kyoto for two" becomes "Plan a weekend in Kyoto". Text without blanks
  // counts as a single word, so only the limit below shortens it.
  const words = text.replaceAll(/\s+/g, " ").trim().split(" ").slice(0, 5).join(" ");
  // 31 characters and the ellipsis make 32, the most a title can have here.
  return words.length > 32 ? `${words.slice(0, 31)}…` : words;
}
