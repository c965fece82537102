import { isDefined } from "#/base/is-defined";
import type { TodoItem } from "#/pages/client/records/part";
import { isEnd, isLocalMessage } from "../../transport/plain-message";
import { type AskUserQuestionRequest, findPendingAskUserRequest } from "./ask-user-request";
import type { ChatMessage } from "./chat-message";
import { getLatestTodoItems } from "./todo-list";

/** What the newest turn of a conversation shows above the sender. */
export interface OpenWork {
  readonly todoList: readonly TodoItem[];
  readonly askUserQuestionRequest: AskUserQuestionRequest | undefined;
}

const nothingToDo: readonly TodoItem[] = [];

/**
 * A new message of the user puts the former todo list and question away, unless the service never got it and isn't asked
 * for an answer to it either. Stopping the reply puts the list away, too.
 */
export function findOpenWork(messages: readonly ChatMessage[], answeredId: string | undefined): OpenWork {
  const question = messages.findLastIndex(
    (message) => message.role === "user" && (!isLocalMessage(message) || message.id === answeredId),
  );
  const replies = messages.slice(question + 1).map(({ parts$ }) => parts$.peek());
  const wasStopped = replies.flat().some((part) => isEnd(part) && part.reason === "aborted");
  return {
    todoList: (!wasStopped && replies.map(getLatestTodoItems).findLast(isDefined)) || nothingToDo,
    askUserQuestionRequest: replies.map(findPendingAskUserRequest).findLast(isDefined),
  };
}
