import { z } from "zod";
import { Language, patch, Time, unchecked } from "./fields";

const ExampleAttachment = z.object({
  url: z.string().optional(),
  path: z.string().optional(),
  name: z.string().optional(),
});

const exampleFields = {
  key: z.string(),
  title: z.string(),
  slotValues: z.record(z.string(), z.string()).optional(),
  attachments: z.array(ExampleAttachment).optional(),
};

/** A ready-made use of an agent, in a list or as a picture in a grid. */
export const AgentExample = z.discriminatedUnion("type", [
  z.object({
    type: z.literal("list"),
    ...exampleFields,
    description: z.string().optional(),
    icon: z.string().optional(),
  }),
  z.object({
    type: z.literal("grid"),
    ...exampleFields,
    coverUrl: z.string(),
    isVideo: z.boolean().optional(),
  }),
]);
export type AgentExample = z.infer<typeof AgentExample>;

/** What an agent's author writes and may leave out. */
const optionalFields = {
  description: z.string().optional(),
  /** When the agent is to step in. */
  timing: z.string().optional(),
  icon: z.string().optional(),
  /** The system prompt. */
  prompt: z.string().optional(),
  /** The sender's slots. */
  slotConfig: z.unknown().optional(),
  examples: z.array(AgentExample).optional(),
  welcomeText: z.string().optional(),
  isQuickAccess: z.boolean().optional(),
  /** Smaller numbers stand first. */
  quickAccessOrder: z.number().optional(),
  /** Offered in the marketplace. */
  public: z.boolean().optional(),
};

export const AgentRecord = z.object({
  agentId: z.string(),
  userId: z.string(),
  name: z.string(),
  ...optionalFields,
  examples: z.array(unchecked<AgentExample>()).optional(),
  chatTools: z.array(z.string()),
  /** Messages offered to begin with. */
  startMessages: z.array(z.string()),
  createdAt: Time,
  updatedAt: Time,
  /** The agent that this one was copied from. */
  upstream: z.object({ agentId: z.string(), userId: z.string(), forkTimestamp: Time }).optional(),
  isOfficial: z.boolean(),
  /** Switched off by the user who asks. */
  disabled: z.boolean().optional(),
  isBuiltin: z.boolean().optional(),
  /** Official agents only. */
  lang: Language.optional(),
});
export type AgentRecord = z.infer<typeof AgentRecord>;

export const AgentInput = z.object({
  agentId: z.string(),
  name: z.string(),
  ...optionalFields,
  chatTools: z.array(z.string()).default([]),
  startMessages: z.array(z.string()).default([]),
});
export type AgentInput = z.input<typeof AgentInput>;

export const OfficialAgentInput = AgentInput.omit({ public: true }).extend({ lang: Language });

const agentUpdates = z.object({
  name: z.string().optional(),
  ...optionalFields,
  chatTools: z.array(z.string()).optional(),
  startMessages: z.array(z.string()).optional(),
  updatedAt: Time.optional(),
});

/** What it leaves out stays. What an update can't change is passed over: earlier clients send the whole agent. */
export const AgentPatch = patch("agent", agentUpdates);
export type AgentPatch = z.input<typeof AgentPatch>;

export const OfficialAgentPatch = patch(
  "agent",
  agentUpdates
    .omit({ public: true })
    .extend({ lang: Language.optional(), isBuiltin: z.boolean().optional() }),
);

/** The agents that a user pinned, or switched off. */
export const AgentIdListRecord = z.object({
  userId: z.string(),
  agentIds: z.array(z.string()),
  updatedAt: Time,
});
export type AgentIdListRecord = z.infer<typeof AgentIdListRecord>;
