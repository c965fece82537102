import { tryParseJson } from "#/base/json";
import { fieldsOf, listOf, textOf } from "#/base/read-fields";
import agentGeneration from "#/texts/source/tables/agent-generation";
import { tableTranslate } from "#/texts/table-translate";
import type { AgentProposal } from "../transport/chat-agent";
import type { ChatBackend } from "../transport/chat-backend";

/** Has the model design an agent. Answers nothing when its reply holds none. */
export async function generateAgent(
  backend: Pick<ChatBackend, "generateText">,
  description: string,
  language: string,
): Promise<AgentProposal | undefined> {
  const prompt = tableTranslate(agentGeneration, language).whole("prompt", { description });
  return parseGeneratedAgent(await backend.generateText({ prompt, maxOutputTokens: 2000 }));
}

/** Reads the model's answer, which may stand between other words. Nothing when it holds no whole agent. */
export function parseGeneratedAgent(reply: string): AgentProposal | undefined {
  const value =
    tryParseJson(reply) ?? tryParseJson(reply.slice(reply.indexOf("{"), reply.lastIndexOf("}") + 1));
  const { name, prompt, description, startMessages } = fieldsOf(value);
  if (typeof name !== "string" || typeof prompt !== "string" || !name || !prompt) return undefined;
  return {
    name,
    prompt,
    description: textOf(description) ?? "",
    startMessages: listOf(startMessages).filter((message) => typeof message === "string"),
  };
}
