import { equalData } from "#/base/equality";
import { tryParseJson } from "#/base/json";
import { pageStorage } from "#/base/page-storage";
import { fieldsOf } from "#/base/read-fields";
import { draftPrefix } from "#/pages/client/chat-drafts";
import type { AskUserQuestionItem } from "#/pages/client/records/part";
import type { Choice } from "../../render/questions/question-answers";

const prefix = `${draftPrefix}answer-draft.`;
const storage = pageStorage("sessionStorage");

type Questions = readonly AskUserQuestionItem[];

/**
 * What the user has chosen for questions, until the service has the answers. It outlives a reload of the page. Models give the
 * same id to other questions, too: what was a yes to one is no answer to them.
 */
export const answerDrafts = {
  load(questionId: string, questions: Questions): readonly Choice[] | undefined {
    const { asked, choices } = fieldsOf(tryParseJson(storage?.getItem(prefix + questionId) ?? ""));
    return equalData(asked, questions) ? (choices as readonly Choice[]) : undefined;
  },

  save(questionId: string, questions: Questions, choices: readonly Choice[]): void {
    try {
      storage?.setItem(prefix + questionId, JSON.stringify({ asked: questions, choices }));
    } catch (error) {
      console.warn("[answerDrafts] the choices were not kept", error);
    }
  },

  clear(questionId: string): void {
    storage?.removeItem(prefix + questionId);
  },
};
