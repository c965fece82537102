import { isDefined } from "#/base/is-defined";
import type { TodoItem } from "#/contracts/chat-data/part";
import { isEnd } from "../../transport/plain-message";
import { type AskUserQuestionRequest, findPendingAskUserRequest } from "./ask-user-request";
import type { ChatMessage } from "./chat-message";
import { getLatestTodoItems } from "./todo-list";

/** What the newest turn of a conversation shows above the sender. */
export interface OpenWork {
  readonly todoList: readonly TodoItem[];
  readonly askUserQuestionRequest: AskUserQuestionRequest | undefined;
}

const nothingToDo: readonly TodoItem[] = [];

/** A new message of the user puts the former todo list and question away, and so does stopping the reply. */
export function findOpenWork(messages: readonly ChatMessage[]): OpenWork {
  const question = messages.findLastIndex(({ role }) => role === "user");
  const replies = messages.slice(question + 1).map(({ parts$ }) => parts$.peek());
  const wasStopped = replies.flat().some((part) => isEnd(part) && part.reason === "aborted");
  return {
    todoList: (!wasStopped && replies.map(getLatestTodoItems).findLast(isDefined)) || nothingToDo,
    askUserQuestionRequest: replies.map(findPendingAskUserRequest).findLast(isDefined),
  };
}
