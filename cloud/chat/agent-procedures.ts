/*
 * Builds the agent handlers of the chat data service on top of Agents, which holds the records and
 * the marketplace. Pinned and disabled ids live apart from the agents, in one collection per user.
 * Reads pass through a step that marks what this user has disabled, while creating and updating
 * pass their result to publish, so that the marketplace follows.
 */
import { type AgentIdListRecord, AgentInput, type AgentRecord } from "#/contracts/chat-data/agent";
import { pageOf } from "../chat-data/owned-records";
import type { Procedures } from "../chat-data/procedures";
import type { CloudContext } from "../service";
import { Agents } from "./agents";

/**
 * Without these two fields a copy can't overwrite an agent's own id or its public flag when it is
 * synced, and a fork doesn't inherit the flag.
 */
const authored = AgentInput.omit({ agentId: true, public: true });

export function agentProcedures(context: CloudContext) {
  const agents = new Agents(context);

  const idList = (userId: string, list: "pinned" | "disabled"): AgentIdListRecord => {
    const lists = context.state.collection<AgentIdListRecord>("agent-ids", userId);
    return lists.get(list) ?? { userId, agentIds: [], updatedAt: context.clock.now() };
  };
  const setIdList = (userId: string, list: "pinned" | "disabled", agentIds: string[]): AgentIdListRecord => {
    // The set drops repeated ids and keeps the first place of each: ["a", "b", "a"] is stored as
    // ["a", "b"].
    const record = { userId, agentIds: [...new Set(agentIds)], updatedAt: context.clock.now() };
    context.state.collection<AgentIdListRecord>("agent-ids", userId).set(list, record);
    return record;
  };

  const asSeenBy = (userId: string, found: AgentRecord[]): AgentRecord[] => {
    const disabled = new Set(idList(userId, "disabled").agentIds);
    // The mark goes on a copy, because the records found may be the stored ones, which other users
    // can be shown too.
    return found.map((agent) => (disabled.has(agent.agentId) ? { ...agent, disabled: true } : agent));
  };
  const oneAsSeenBy = (userId: string, agent: AgentRecord): AgentRecord => asSeenBy(userId, [agent])[0]!;

  /** What a copy takes from the agent that it is made of. */
  const copyOf = (source: AgentRecord) => ({
    ...authored.parse(source),
    upstream: { agentId: source.agentId, userId: source.userId, forkTimestamp: context.clock.now() },
  });

  return {
    createAgent: (input, userId) =>
      agents.publish(agents.create(userId, input.agentId, { ...input, isOfficial: false })),
    getAgent: ({ agentId }, userId) => oneAsSeenBy(userId, agents.get(userId, agentId)),
    listAgents: (page, userId) => asSeenBy(userId, agents.list(userId, page)),
    updateAgent: ({ agentId, updates }, userId) => agents.publish(agents.update(userId, agentId, updates)),
    deleteAgent: ({ agentId }, userId) => agents.delete(userId, agentId),

    getOfficialAgent: ({ agentId }, userId) => oneAsSeenBy(userId, agents.findOfficial(agentId)),
    listOfficialAgents: ({ lang, ...page }, userId) => asSeenBy(userId, pageOf(agents.official(lang), page)),
    getPublicAgent: ({ agentId }, userId) => oneAsSeenBy(userId, agents.findPublic(agentId)),
    listPublicAgents: ({ lang, ...page }, userId) => asSeenBy(userId, pageOf(agents.public(lang), page)),
    forkAgent: ({ sourceAgentId, newAgentId }, userId) =>
      agents.create(userId, newAgentId, {
        ...copyOf(agents.findPublic(sourceAgentId)),
        agentId: newAgentId,
        isOfficial: false,
      }),
    syncUpstreamAgent: ({ agentId }, userId) => {
      const { upstream } = agents.get(userId, agentId);
      // An agent without an upstream gets no changes, yet update still renews its updatedAt.
      return agents.update(userId, agentId, upstream ? copyOf(agents.findPublic(upstream.agentId)) : {});
    },

    listPinnedAgents: (_, userId) => idList(userId, "pinned"),
    setPinnedAgents: ({ agentIds }, userId) => setIdList(userId, "pinned", agentIds),
    disableAgent: ({ agentId, disabled = true }, userId) => {
      // Taking the id out first serves both directions. With ["a", "b"] stored, disabling "a"
      // gives ["b", "a"], and enabling it gives ["b"].
      const others = idList(userId, "disabled").agentIds.filter((id) => id !== agentId);
      return setIdList(userId, "disabled", disabled ? [...others, agentId] : others);
    },
  } satisfies Partial<Procedures>;
}
