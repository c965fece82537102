/*
 * Holds the wording for putting questions to the user: choosing or typing an answer, seeing how
 * many are left, sending, and reading the summary afterwards.
 */
import type { TextSource } from "../text-source";

/**
 * Progress takes two numbers: current 2 and total 5 read "Question 2 of 5". Submitting has two
 * keys because English tells one answer from several; the Chinese wording is the same for both,
 * which is no reason to merge them.
 */
export default {
  "askUserQuestion.other": { en: "Other", zh: "其他" },
  "askUserQuestion.specifyOwnAnswer": { en: "Specify your own answer", zh: "填写自己的答案" },
  "askUserQuestion.typeYourAnswer": { en: "Type your answer...", zh: "输入你的回答..." },
  "askUserQuestion.progress": {
    en: "Question {{current}} of {{total}}",
    zh: "第 {{current}} 题，共 {{total}} 题",
  },
  "askUserQuestion.remaining": { en: "{{count}} unanswered", zh: "还有 {{count}} 题未回答" },
  "askUserQuestion.submitAnswer": { en: "Submit Answer", zh: "提交回答" },
  "askUserQuestion.submitAnswers": { en: "Submit Answers", zh: "提交回答" },
  "askUserQuestion.cancel": { en: "Cancel request", zh: "取消提问" },
  "askUserQuestion.notSent": {
    en: "Your answer couldn't be sent. Please try again.",
    zh: "回答未能发送，请重试。",
  },
  "askUserQuestion.summaryQuestionIndex": { en: "Question {{index}}", zh: "问题 {{index}}" },
  "askUserQuestion.summaryAnswerLabel": { en: "Your answer", zh: "你的回答" },
  "askUserQuestion.summaryEmptyAnswer": { en: "No answer provided", zh: "未回答" },
} as const satisfies TextSource;
