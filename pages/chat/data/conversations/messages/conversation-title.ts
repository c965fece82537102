import { isRecord } from "#/base/is-record";
import chatDefaults from "#/texts/source/tables/chat-defaults";
import { tableTranslate } from "#/texts/table-translate";
import type { ChatBackend } from "../../transport/chat-backend";
import { parseFencedJson } from "./tool-output";

const longestUnparsedTitle = 50;

/** Lets the model sum up a conversation from its first message. Without an answer there is a title all the same. */
export async function generateTitle(
  backend: Pick<ChatBackend, "generateText">,
  firstMessage: string,
  language: string,
): Promise<string> {
  const t = tableTranslate(chatDefaults, language);
  try {
    const prompt = t.whole("titlePrompt", { history: firstMessage });
    const answer = (await backend.generateText({ prompt, maxOutputTokens: 512 })).trim();
    const parsed = parseFencedJson(answer);
    const title = isRecord(parsed) && typeof parsed.title === "string" ? parsed.title.trim() : "";
    return title || Array.from(answer).slice(0, longestUnparsedTitle).join("") || t("newChat");
  } catch (error) {
    console.warn("[ChatContainerStore] no title was generated", error);
    return t("newChat");
  }
}
