import { z } from "zod";
import { Language, patch, Time } from "./fields";

const fields = {
  lang: Language,
  title: z.string(),
  description: z.string(),
  coverUrl: z.string(),
  imageUrls: z.array(z.string()),
  prompt: z.string(),
  enabled: z.boolean(),
  sortOrder: z.number(),
};

/** A prompt to begin with, written by the service's own people. */
export const PromptExample = z.object({ exampleId: z.string(), ...fields, createdAt: Time, updatedAt: Time });
export type PromptExample = z.infer<typeof PromptExample>;

/** Sent in the address, so numbers and booleans arrive as texts. */
export const PromptExampleQuery = z.object({
  lang: Language.optional(),
  enabled: z.union([z.boolean(), z.enum(["true", "false"]).transform((text) => text === "true")]).optional(),
  limit: z.coerce.number<number>().pipe(z.int().min(1).max(100)).default(100),
  skip: z.coerce.number<number>().pipe(z.int().min(0)).default(0),
});

export const PromptExampleInput = z.object({
  exampleId: z.string().optional(),
  ...fields,
  description: z.string().default(""),
  imageUrls: z.array(z.string()).default([]),
  enabled: z.boolean().default(true),
  sortOrder: z.number().default(0),
});

export const PromptExamplePatch = patch("prompt example", z.strictObject(fields).partial());

/** What the chat's first page of a language offers. */
export const ChatWelcomeConfig = z.object({
  lang: Language,
  items: z.array(z.object({ icon: z.string(), message: z.string() })),
  updatedAt: Time,
});
