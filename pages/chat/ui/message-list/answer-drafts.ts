import { tryParseJson } from "#/base/json";
import { pageStorage } from "#/base/page-storage";
import { draftPrefix } from "#/pages/client/chat-drafts";
import type { Choice } from "../../render/question-answers";

const prefix = `${draftPrefix}answer-draft.`;
const storage = pageStorage("sessionStorage");

/** What the user has chosen for questions, until the service has the answers. It outlives a reload of the page. */
export const answerDrafts = {
  load(questionId: string): readonly Choice[] | undefined {
    const text = storage?.getItem(prefix + questionId);
    return text ? (tryParseJson(text) as readonly Choice[]) : undefined;
  },

  save(questionId: string, choices: readonly Choice[]): void {
    try {
      storage?.setItem(prefix + questionId, JSON.stringify(choices));
    } catch (error) {
      console.warn("[answerDrafts] the choices were not kept", error);
    }
  },

  clear(questionId: string): void {
    storage?.removeItem(prefix + questionId);
  },
};
