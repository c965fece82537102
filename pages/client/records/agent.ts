import {
  anythingOf,
  booleanOf,
  entriesReader,
  kindReader,
  listReader,
  needed,
  numberOf,
  oneOf,
  otherwise,
  type Read,
  recordReader,
  tableReader,
  textOf,
  timeOf,
} from "#/base/read-fields";

const exampleFields = {
  key: needed(textOf),
  title: needed(textOf),
  slotValues: tableReader(textOf),
  attachments: listReader(recordReader({ url: textOf, path: textOf, name: textOf })),
};

/** A ready-made use of an agent, in a list or as a picture in a grid. */
export type AgentExample = Read<typeof readExample>;
const readExample = kindReader("type", {
  list: { ...exampleFields, description: textOf, icon: textOf },
  grid: { ...exampleFields, coverUrl: otherwise(textOf, ""), isVideo: booleanOf },
});

export const readExamples = otherwise(listReader(readExample), []);

export type AgentRecord = Read<typeof readAgent>;
export const readAgent = recordReader({
  agentId: needed(textOf),
  userId: otherwise(textOf, ""),
  name: otherwise(textOf, ""),
  description: textOf,
  /** When the agent is to step in. */
  timing: textOf,
  icon: textOf,
  /** The system prompt. */
  prompt: otherwise(textOf, ""),
  /** The sender's slots, as the sender reads them. */
  slotConfig: anythingOf,
  examples: listReader(readExample),
  welcomeText: textOf,
  isQuickAccess: booleanOf,
  /** Smaller numbers stand first. */
  quickAccessOrder: numberOf,
  /** Offered in the marketplace. */
  public: booleanOf,
  chatTools: otherwise(listReader(textOf), []),
  /** Messages offered to begin with. */
  startMessages: otherwise(listReader(textOf), []),
  createdAt: otherwise(timeOf, 0),
  isOfficial: otherwise(booleanOf, false),
  /** Switched off by the user who asks. */
  disabled: booleanOf,
  /** Official agents only. */
  lang: oneOf("zh-CN", "en"),
});

/** The agents that a user pinned, or switched off. */
export const readAgentIds = recordReader({ agentIds: entriesReader(textOf) });
