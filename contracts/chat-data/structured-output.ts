import { z } from "zod";
import { Time } from "./fields";

/** The store that a root conversation shares with its children. */
export const StructuredOutputStoreRecord = z.object({
  storeId: z.string(),
  userId: z.string(),
  rootConversationId: z.string(),
  createdAt: Time,
  updatedAt: Time,
});

/** A typed value that a tool returned, for example the description of a figure. */
export const StructuredOutputRecord = z.object({
  storeId: z.string(),
  outputId: z.string(),
  /** The name of the payload's contract. */
  contract: z.string(),
  figureId: z.string().optional(),
  latestForFigure: z.boolean().optional(),
  payload: z.unknown(),
  rawPayload: z.unknown().optional(),
  /** The output that this one changes. */
  baseOutputId: z.string().optional(),
  callId: z.string().optional(),
  createdAt: Time,
  updatedAt: Time,
});
export type StructuredOutputRecord = z.infer<typeof StructuredOutputRecord>;

export const StructuredOutputPut = z.object({
  storeId: z.string(),
  outputId: z.string().optional(),
  contract: z.string(),
  payload: z.unknown(),
  rawPayload: z.unknown().optional(),
  figureId: z.string().optional(),
  baseOutputId: z.string().optional(),
  callId: z.string().optional(),
});

export const StructuredOutputStamp = StructuredOutputRecord.pick({
  storeId: true,
  outputId: true,
  contract: true,
  figureId: true,
  createdAt: true,
  updatedAt: true,
});
