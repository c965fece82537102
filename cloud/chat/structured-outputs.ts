import { randomUUID } from "node:crypto";
import type { z } from "zod";
import type { StructuredOutputPut, StructuredOutputRecord } from "#/contracts/chat-data/structured-output";
import type { CloudContext } from "../service";

/** What tools returned as typed values, in one store for each tree of conversations. */
export class StructuredOutputs {
  readonly #context: CloudContext;

  constructor(context: CloudContext) {
    this.#context = context;
  }

  /** The id of the store that a root conversation and its children share. */
  storeOf(rootConversationId: string): string {
    return `outputs-${rootConversationId}`;
  }

  put(userId: string, { outputId = randomUUID(), ...output }: z.output<typeof StructuredOutputPut>): void {
    const now = this.#context.clock.now();
    this.#of(userId).set(`${output.storeId}/${outputId}`, {
      ...output,
      outputId,
      createdAt: now,
      updatedAt: now,
    });
  }

  get(userId: string, storeId: string, outputId: string): StructuredOutputRecord | null {
    return this.#of(userId).get(`${storeId}/${outputId}`) ?? null;
  }

  /** The newest output that draws the figure. */
  getByFigure(userId: string, storeId: string, figureId: string): StructuredOutputRecord | null {
    const outputs = [...this.#of(userId).values()];
    const output = outputs.findLast((each) => each.storeId === storeId && each.figureId === figureId);
    return output ? { ...output, latestForFigure: true } : null;
  }

  #of(userId: string): Map<string, StructuredOutputRecord> {
    return this.#context.state.collection("structured-output", userId);
  }
}
