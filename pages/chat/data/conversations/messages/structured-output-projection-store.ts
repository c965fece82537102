import type { Readable } from "#/base/cell";
import { deriveByKey } from "#/base/derive-by-key";
import { deepEqual } from "#/base/equality";
import { ReactiveMap } from "#/base/reactive-map";
import type { HistoryRecord } from "#/contracts/chat-data/conversation";
import type { ChatPart, ChatPartOf } from "#/contracts/chat-data/part";
import type { ChatMessage } from "./chat-message";
import { type FigureSpec, parseFigureSpec } from "./figure-spec";
import {
  getStructuredOutputFigureId,
  isFigureOutput,
  isStructuredOutputTool,
  lookupStructuredOutput,
  resolveStructuredOutput,
  type StructuredOutput,
  type StructuredOutputReader,
} from "./structured-output";

export interface FigureProjection {
  readonly toolName: string;
  readonly outputId: string;
  readonly contract: string;
  readonly figureId: string;
  readonly spec: FigureSpec;
}

/** The newest version of every figure that the tool calls of a conversation name. */
export class StructuredOutputProjectionStore {
  readonly #figures = new ReactiveMap<string, FigureProjection>([], { equal: deepEqual });
  /** What each conversation refers to, as of its last rebuild. */
  readonly #references = new Map<string, string>();
  readonly #getReader: () => StructuredOutputReader | undefined;

  constructor(getStructuredOutputReader: () => StructuredOutputReader | undefined) {
    this.#getReader = getStructuredOutputReader;
  }

  /** Follows one figure; nothing while the conversation has none with this id. */
  latestFigure$(conversationId: string, figureId: string): Readable<FigureProjection | undefined> {
    return deriveByKey(this.#figures, keyOf(conversationId, figureId));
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

    const figures = new Map<string, FigureProjection>();
    const add = ({ toolName }: FigureCall, output: StructuredOutput | undefined) => {
      const figure = output && projectFigure(toolName, output, historyRecord);
      if (figure) figures.set(figure.figureId, figure);
    };
    for (const call of calls) add(call, lookupStructuredOutput(call.output, historyRecord));
    this.#publish(conversationId, figures);
    try {
      for (const call of calls) {
        add(call, await resolveStructuredOutput(call.output, historyRecord, reader));
        // A later rebuild knows more.
        if (this.#references.get(conversationId) !== references) return;
      }
      this.#publish(conversationId, figures);
    } catch (error) {
      this.#references.delete(conversationId);
      console.warn("[StructuredOutputProjectionStore] a figure could not be read", error);
    }
  }

  clearConversation(conversationId: string): void {
    this.#references.delete(conversationId);
    this.#publish(conversationId, new Map());
  }

  #publish(conversationId: string, figures: ReadonlyMap<string, FigureProjection>): void {
    const entries = new Map([...figures].map(([id, figure]) => [keyOf(conversationId, id), figure]));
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

function projectFigure(
  toolName: string,
  output: StructuredOutput,
  historyRecord: HistoryRecord | undefined,
): FigureProjection | undefined {
  const { outputId, contract, payload } = output;
  const envelope = isFigureOutput(output) ? parseFigureSpec(payload) : undefined;
  const figureId = getStructuredOutputFigureId(output, historyRecord);
  return envelope && figureId ? { toolName, outputId, contract, figureId, spec: envelope.spec } : undefined;
}

function keyOf(conversationId: string, figureId: string): string {
  return `${conversationId}::${figureId}`;
}
