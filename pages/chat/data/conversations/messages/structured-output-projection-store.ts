import type { Readable } from "#/base/cell";
import { deriveByKey } from "#/base/derive-by-key";
import { deepEqual } from "#/base/equality";
import { ReactiveMap } from "#/base/reactive-map";
import { singleFlight } from "#/base/single-flight";
import { TaskQueue } from "#/base/task-queue";
import type { FigureSpec } from "#/contracts/chat-data/figure";
import type { HistoryRecord } from "#/pages/client/records/conversation";
import type { ChatPart, ChatPartOf } from "#/pages/client/records/part";
import type { ChatMessage } from "./chat-message";
import {
  figureOf,
  getStructuredOutputFigureId,
  isFigureOutput,
  isStructuredOutputTool,
  lookupStructuredOutput,
  resolveStructuredOutput,
  type StructuredOutput,
  type StructuredOutputReader,
} from "./structured-output";

/** A figure that can't be read is "missing". */
type Figure = FigureSpec | "missing";

/** Of a conversation with many figures; more would hold up whoever opens another one. */
const figuresAtOnce = 4;

/** The newest version of every figure that the tool calls of a conversation name. */
export class StructuredOutputProjectionStore {
  /** By conversation and output. Outputs that are versions of one figure all have its newest. */
  readonly #figures = new ReactiveMap<string, Figure>([], { equal: deepEqual });
  /** What each conversation refers to, as of its last rebuild. */
  readonly #references = new Map<string, string>();
  readonly #getReader: () => StructuredOutputReader | undefined;

  constructor(getStructuredOutputReader: () => StructuredOutputReader | undefined) {
    this.#getReader = getStructuredOutputReader;
  }

  /** Follows the figure of an output; nothing until it has been read. */
  figureOf$(conversationId: string, outputId: string): Readable<Figure | undefined> {
    return deriveByKey(this.#figures, keyOf(conversationId, outputId));
  }

  /** Shows what the messages hold at once, and then what the service has stored. The same figures are asked for once. */
  async rebuildConversation(
    conversationId: string,
    messages: readonly ChatMessage[],
    historyRecord: HistoryRecord | undefined,
  ): Promise<void> {
    const calls = messages.flatMap(({ parts$ }) => parts$.peek().filter(isFigureCall));
    const reader = this.#getReader();
    const references = JSON.stringify([
      reader !== undefined,
      historyRecord?.structuredOutputStoreId,
      calls.map(({ id, output }) => [
        id,
        output.outputId,
        getStructuredOutputFigureId(output, historyRecord),
      ]),
    ]);
    if (this.#references.get(conversationId) === references) return;
    this.#references.set(conversationId, references);

    const versions = new Map<string, FigureSpec>();
    const figureIds = new Map<string, string>();
    const add = ({ output: { outputId } }: FigureCall, output: StructuredOutput | undefined) => {
      const spec = isFigureOutput(output) ? figureOf(output)?.spec : undefined;
      if (!spec) return;
      const figureId = getStructuredOutputFigureId(output, historyRecord) ?? outputId;
      figureIds.set(outputId, figureId);
      versions.set(figureId, spec);
    };
    const publish = (otherwise?: Figure) => {
      const figures = calls.map(({ output: { outputId } }) => {
        const key = keyOf(conversationId, outputId);
        return [
          key,
          versions.get(figureIds.get(outputId) ?? "") ?? this.#figures.peek(key) ?? otherwise,
        ] as const;
      });
      this.#publish(conversationId, figures);
    };
    for (const call of calls) add(call, lookupStructuredOutput(call.output, historyRecord));
    publish();
    // A later rebuild knows more.
    const isLatest = () => this.#references.get(conversationId) === references;
    const reads = reader && readSparingly(reader, isLatest);
    const answers = await Promise.allSettled(
      calls.map(({ output }) => resolveStructuredOutput(output, historyRecord, reads)),
    );
    if (!isLatest()) return;
    for (const [index, answer] of answers.entries()) {
      if (answer.status === "fulfilled") add(calls[index]!, answer.value);
      else {
        this.#references.delete(conversationId);
        console.warn("[StructuredOutputProjectionStore] a figure could not be read", answer.reason);
      }
    }
    publish("missing");
  }

  clearConversation(conversationId: string): void {
    this.#references.delete(conversationId);
    this.#publish(conversationId, []);
  }

  #publish(conversationId: string, figures: readonly (readonly [string, Figure | undefined])[]): void {
    const entries = new Map(figures.flatMap(([key, figure]) => (figure ? [[key, figure] as const] : [])));
    const former = [...this.#figures.keys()].filter((key) => key.startsWith(keyOf(conversationId, "")));
    this.#figures.change(
      entries,
      former.filter((key) => !entries.has(key)),
    );
  }
}

type FigureCall = ChatPartOf<"tool-call"> & { readonly output: { readonly outputId: string } };

/** Tells whether a part is a tool call that has made a figure. */
export function isFigureCall(part: ChatPart): part is FigureCall {
  return part.kind === "tool-call" && isStructuredOutputTool(part.toolName) && isFigureOutput(part.output);
}

/** Asks for a few figures at a time, as long as they are wanted, and for the newest version of each only once. */
function readSparingly(reader: StructuredOutputReader, isWanted: () => boolean): StructuredOutputReader {
  type Read = StructuredOutputReader["getStructuredOutput"];
  const questions = new TaskQueue(figuresAtOnce);
  const inTurn =
    (read: Read): Read =>
    (...output) =>
      questions.enqueue(async () => (isWanted() ? read(...output) : null));
  return {
    getStructuredOutput: inTurn(reader.getStructuredOutput),
    getStructuredOutputByFigureId: singleFlight(
      inTurn(reader.getStructuredOutputByFigureId),
      (_storeId, figureId) => figureId,
    ),
  };
}

function keyOf(conversationId: string, figureId: string): string {
  return `${conversationId}::${figureId}`;
}
