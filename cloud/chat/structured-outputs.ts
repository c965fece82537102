/*
 * Keeps figures for each user and finds them by output id or by figure id. Adding a figure also
 * updates the conversation that drew it, whose history record then names the store and lists a
 * reference to the output. The store id comes from the root conversation, so all conversations
 * under one root share a store.
 */
import { randomUUID } from "node:crypto";
import type { StructuredOutputRecord } from "#/contracts/chat-data/structured-output";
import type { CloudContext } from "../service";
import { Conversations } from "./conversations";

/** What tools returned as typed values, in one store for each tree of conversations. */
export class StructuredOutputs {
  readonly #context: CloudContext;
  readonly #conversations: Conversations;

  constructor(context: CloudContext) {
    this.#context = context;
    this.#conversations = new Conversations(context);
  }

  get(userId: string, storeId: string, outputId: string): StructuredOutputRecord | null {
    return this.#of(userId).get(`${storeId}/${outputId}`) ?? null;
  }

  /** The newest output that draws the figure. */
  getByFigure(userId: string, storeId: string, figureId: string): StructuredOutputRecord | null {
    const outputs = [...this.#of(userId).values()];
    // The map keeps insertion order and each added figure gets a fresh output id, so the last
    // match is the newest.
    const output = outputs.findLast((each) => each.storeId === storeId && each.figureId === figureId);
    // The flag goes on a copy; the stored record stays without it and needs no change when a newer
    // output draws the same figure.
    return output ? { ...output, latestForFigure: true } : null;
  }

  /** Keeps a figure that a conversation drew, notes it in the conversation, and answers what refers to it. */
  addFigure(userId: string, conversationId: string, figureId: string, spec: Record<string, unknown>) {
    // A conversation whose root has the id "c1" gets the store "outputs-c1".
    const storeId = `outputs-${this.#conversations.rootOf(userId, conversationId).conversationId}`;
    const reference = { outputId: randomUUID(), contract: "plotly_figure_json_v2", figureId };
    const now = this.#context.clock.now();
    this.#of(userId).set(`${storeId}/${reference.outputId}`, {
      ...reference,
      storeId,
      payload: { mode: "full", figureId, spec },
      createdAt: now,
      updatedAt: now,
    });
    // Other fields of the history record and earlier references are kept, with the new reference
    // last; without a history record the list starts with this one.
    const { historyRecord } = this.#conversations.get(userId, conversationId);
    this.#conversations.update(userId, conversationId, {
      historyRecord: {
        ...historyRecord,
        structuredOutputStoreId: storeId,
        structuredOutputs: [...(historyRecord?.structuredOutputs ?? []), reference],
      },
    });
    return reference;
  }

  #of(userId: string): Map<string, StructuredOutputRecord> {
    return this.#context.state.collection("structured-output", userId);
  }
}
