import { z } from "zod";
import { FigureSpec } from "#/contracts/chat-data/figure";
import { AskUserQuestionItem } from "#/contracts/chat-data/part";

/** What becomes of a part some milliseconds later: the fields that change. */
const Change = z.looseObject({ after: z.number() });

/** One step of a reply. */
const Step = z.union([
  /** Says something, word by word. */
  z.strictObject({
    text: z.string(),
    /** 10 is ten times as fast. */
    pace: z.number().default(1),
    /** Says it again and again, as one text. */
    times: z.int().default(1),
  }),
  z.strictObject({ thinking: z.string(), title: z.string().optional() }),
  /** Calls a tool, which answers a moment later, or as `later` tells. */
  z.strictObject({
    tool: z.string(),
    input: z.unknown().optional(),
    output: z.unknown().optional(),
    errorText: z.string().optional(),
    metadata: z.record(z.string(), z.unknown()).optional(),
    later: z.array(Change).optional(),
  }),
  /** Sends any part as the client gets it. */
  z.strictObject({ part: z.looseObject({ kind: z.string() }), later: z.array(Change).default([]) }),
  /** Shows what there is to do. */
  z.strictObject({
    todos: z.array(z.strictObject({ key: z.string(), title: z.string(), activeTitle: z.string() })),
  }),
  /** Begins one of these things, to which the next parts belong; null ends the last one. */
  z.strictObject({ todo: z.string().nullable() }),
  /** Asks the user and waits. */
  z.strictObject({
    ask: z.array(AskUserQuestionItem),
    /** What follows when the user doesn't answer; the reply ends with it. */
    get refused() {
      return z.array(Step).default([]);
    },
  }),
  /** Lets a sub-agent take some steps. */
  z.strictObject({
    task: z.string(),
    get steps() {
      return z.array(Step);
    },
  }),
  /** Draws a figure from its description, which is kept under the figure's id. */
  z.strictObject({ figure: z.string(), spec: FigureSpec }),
  /** Changes the workflow that the conversation is about, as the message says. */
  z.strictObject({ workflow: z.literal("change") }),
  z.strictObject({ wait: z.number() }),
  /** Ends the reply with an error that it shows. */
  z.strictObject({ error: z.string() }),
  /** Refuses the message instead of replying. */
  z.strictObject({ refuse: z.string() }),
]);
export type Step = z.output<typeof Step>;

/** A reply that has been written beforehand. */
export const ReplyScript = z.strictObject({
  /** Words and phrases, in any language, that call for this reply. */
  match: z.array(z.string()).default([]),
  /**
   * Replies to messages that no phrase fits: those with pictures, those that ask for research, and all others. What is said
   * about a workflow is never searched for phrases.
   */
  otherwise: z.enum(["picture", "research", "workflow", "any"]).optional(),
  /** What the conversation is called that begins with it. */
  title: z.string().optional(),
  /** A message that calls for this reply, and what it shows: the greeting lists these. */
  try: z
    .strictObject({
      kind: z.enum(["answers", "work", "pictures", "trouble"]),
      say: z.string(),
      shows: z.string(),
    })
    .optional(),
  steps: z.array(Step),
  /** Replies when the same message comes again. */
  again: z.array(Step).optional(),
});
export type ReplyScript = z.output<typeof ReplyScript>;
