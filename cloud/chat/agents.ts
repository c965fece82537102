import type { AgentRecord } from "#/contracts/chat-data/agent";
import type { Language } from "#/contracts/chat-data/fields";
import { officialTeam } from "../accounts/accounts";
import { OwnedRecords } from "../chat-data/owned-records";
import { HttpError } from "../http/http-error";
import { inLanguage } from "../localized";
import type { CloudContext } from "../service";
import { type CatalogueAgent, communityAgents, officialAgents } from "./agent-catalogue";

const catalogueTime = Date.UTC(2026, 0, 12);
const languages: readonly Language[] = ["en", "zh-CN"];

/** The users' own agents, and those that everybody can take. */
export class Agents extends OwnedRecords<AgentRecord> {
  /** What users published, by owner and id: nobody can take the place of another's agent. */
  readonly #published: Map<string, AgentRecord>;

  constructor(context: CloudContext) {
    super(context, "agent");
    this.#published = context.state.collection("published-agent");
  }

  official(lang: Language): AgentRecord[] {
    return officialAgents.map((agent, index) => ({
      ...fromCatalogue(agent, lang),
      userId: officialTeam.uid,
      isOfficial: true,
      isQuickAccess: agent.quickAccess ?? false,
      quickAccessOrder: index,
    }));
  }

  /** The marketplace: all that is published, in one language or in all. */
  public(lang?: Language): AgentRecord[] {
    const catalogue = communityAgents.map((agent) => ({
      ...fromCatalogue(agent, lang ?? "en"),
      userId: "community",
      isOfficial: false,
      public: true,
    }));
    return [...this.#published.values(), ...catalogue];
  }

  findOfficial(agentId: string): AgentRecord {
    return find(
      languages.flatMap((lang) => this.official(lang)),
      agentId,
    );
  }

  findPublic(agentId: string): AgentRecord {
    return find(
      languages.flatMap((lang) => [...this.public(lang), ...this.official(lang)]),
      agentId,
    );
  }

  /** Brings the marketplace in line with an agent that its owner changed. */
  publish(agent: AgentRecord): AgentRecord {
    const key = `${agent.userId}/${agent.agentId}`;
    if (agent.public) this.#published.set(key, agent);
    else this.#published.delete(key);
    return agent;
  }

  override delete(userId: string, agentId: string): { success: true } {
    this.#published.delete(`${userId}/${agentId}`);
    return super.delete(userId, agentId);
  }
}

/** Each language has an agent of its own, with its own id. */
function fromCatalogue(agent: CatalogueAgent, lang: Language): Omit<AgentRecord, "userId" | "isOfficial"> {
  const name = inLanguage(agent.name, lang);
  const description = inLanguage(agent.description, lang);
  return {
    agentId: `${agent.id}-${lang}`,
    name,
    description,
    icon: agent.icon,
    prompt: `${name}: ${description}`,
    chatTools: [],
    startMessages: agent.startMessages.map((message) => inLanguage(message, lang)),
    lang,
    createdAt: catalogueTime,
    updatedAt: catalogueTime,
  };
}

function find(agents: readonly AgentRecord[], agentId: string): AgentRecord {
  const agent = agents.find((each) => each.agentId === agentId);
  if (!agent) throw new HttpError(404, `There is no agent ${agentId} for everybody`, "NOT_FOUND");
  return agent;
}
