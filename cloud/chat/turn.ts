import type { ChatMessageRecord } from "#/contracts/chat-data/message";
import type { ChatPartOf } from "#/contracts/chat-data/part";
import { HttpError } from "../http/http-error";
import { Refusal, type UserAnswer } from "./reply-player";
import type { ReplyWriter } from "./reply-writer";

/** One reply under way. */
export class Turn {
  readonly userMessage: ChatMessageRecord;
  readonly writer: ReplyWriter;
  readonly #stop = new AbortController();
  #question: { id: string; answer: (answer: UserAnswer) => void } | undefined;

  constructor(userMessage: ChatMessageRecord, writer: ReplyWriter) {
    this.userMessage = userMessage;
    this.writer = writer;
  }

  get signal(): AbortSignal {
    return this.#stop.signal;
  }

  /** Ends the reply where it is. */
  abort(abortMessage: string): void {
    this.writer.end({ reason: "aborted", abortMessage });
    this.#stop.abort();
  }

  /** Settles when the user answers, or fails when the reply is stopped. */
  askUser({ id }: ChatPartOf<"request">): Promise<UserAnswer> {
    return new Promise((answer, fail) => {
      this.#question = { id, answer };
      this.signal.addEventListener("abort", () => fail(new Error("The reply was stopped")));
    });
  }

  answerUserQuestion(questionId: string, answer: UserAnswer): void {
    if (this.#question?.id !== questionId) {
      throw new HttpError(409, "No reply waits for this answer", "CONFLICT");
    }
    this.#question.answer(answer);
    this.#question = undefined;
  }

  /** Lets the reply be written and brings it to an end, whatever happens on the way. */
  async run(play: () => Promise<unknown>): Promise<void> {
    try {
      await play();
      this.writer.end({ reason: "normal" });
    } catch (error) {
      if (this.signal.aborted) return;
      this.writer.end({ reason: "error", errorText: (error as Error).message });
      if (error instanceof Refusal) throw error;
      console.error("[cloud] a reply broke off", error);
    }
  }
}
