/*
 * Lists the answered questions by number, each with its header or else the question itself, and
 * the answer or a muted note where it is empty.
 */
import { shownLine } from "#/base/foreign-text/shown-line";
import { InSteps } from "#/pages/kit/in-steps";
import { useTranslate } from "#/pages/kit/use-translate";
import { TextLines } from "#/pages/preview/plain-text";
import type { AnswersBubble } from "../bubble";
import styles from "./answers-card.module.css";

/** What the user has answered to the assistant's questions. */
export function AnswersCard({ bubble: { answers } }: { readonly bubble: AnswersBubble }) {
  const t = useTranslate();
  return (
    <ul className={styles.card}>
      <InSteps
        items={answers}
        draw={({ header, question, answer }, index) => {
          // An answer is one text or, where several could be chosen, a list; `flat` makes a list
          // of both. So "a " gives "a", and ["a ", "", "b"] gives "a, b". If only blanks were
          // given, `told` is empty and the note takes its place.
          const given = [answer].flat().map((text) => text.trim());
          const told = given.filter(Boolean).join(", ");
          // The index counts from 0, the number shown from 1. The tooltip holds the question even
          // where a header stands for it.
          return (
            <li key={index}>
              <span className={styles.muted}>
                {t("askUserQuestion.summaryQuestionIndex", { index: index + 1 })}
              </span>
              <strong title={shownLine(question)}>
                <TextLines text={header || question.trim()} />
              </strong>
              <span className={styles.muted}>{t("askUserQuestion.summaryAnswerLabel")}:</span>
              {told ? (
                <span>
                  <TextLines text={told} />
                </span>
              ) : (
                <span className={styles.muted}>{t("askUserQuestion.summaryEmptyAnswer")}</span>
              )}
            </li>
          );
        }}
      />
    </ul>
  );
}
