import { useEffect } from "react";
import { errorMessageOf } from "#/base/error-message";
import { useValue } from "#/pages/kit/use-value";
import type { ChatStore } from "../../data/chat-store";
import { questionsOf } from "../../render/answered-questions";
import { AskUserQuestion } from "../../render/ask-user-question";
import styles from "./pending-question.module.css";

interface PendingQuestionProps {
  readonly chatStore: ChatStore;
}

/** What the assistant wants to know before it goes on. */
export function PendingQuestion({ chatStore }: PendingQuestionProps) {
  const request = useValue(chatStore.conversationStore.$.askUserQuestionRequest$);
  const questions = request ? questionsOf(request) : [];
  const isUnreadable = request !== undefined && questions.length === 0;
  useEffect(() => {
    if (isUnreadable) console.warn("Failed to parse askUserQuestionRequest arguments:", request);
  }, [isUnreadable, request]);
  if (!request || isUnreadable) return null;

  const toolCallId = request.id;
  const refuse = (errorText: string) => chatStore.continue({ toolCallId, type: "error", errorText });
  return (
    <div className={styles.question}>
      <AskUserQuestion
        key={toolCallId}
        questions={questions}
        onAnswer={async (result) => {
          try {
            await chatStore.continue({ toolCallId, type: "success", result });
          } catch (error) {
            await refuse(errorMessageOf(error));
          }
        }}
        onCancel={() => refuse("User Rejected")}
      />
    </div>
  );
}
