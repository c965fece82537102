import { anythingOf, needed, type Read, recordReader, textOf } from "#/base/read-fields";

/** A typed value that a tool returned, for example the description of a figure. */
export type StructuredOutputRecord = Read<typeof readStructuredOutput>;
export const readStructuredOutput = recordReader({
  outputId: needed(textOf),
  /** The name of the payload's contract. */
  contract: needed(textOf),
  payload: needed(anythingOf),
  rawPayload: anythingOf,
  /** The output that this one changes. */
  baseOutputId: textOf,
});
