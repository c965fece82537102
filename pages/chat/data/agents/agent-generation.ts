import { tryParseJson } from "#/base/json";
import { fieldsOf, textOf } from "#/base/read-fields";
import agentGeneration from "#/texts/source/tables/agent-generation";
import { tableTranslate } from "#/texts/table-translate";
import type { ChatAgent } from "../transport/chat-agent";

type GeneratedAgent = Pick<ChatAgent, "name" | "prompt" | "startMessages"> & { readonly description: string };

/** What to ask the model for, so that its answer can be read with `parseGeneratedAgent`. @public */
export function buildAgentGenerationPrompt(language: string, description: string): string {
  return tableTranslate(agentGeneration, language)("prompt", { description });
}

/** Reads the model's answer, which may stand between other words. Nothing when it holds no whole agent. @public */
export function parseGeneratedAgent(reply: string): GeneratedAgent | undefined {
  const value = tryParseJson(reply) ?? tryParseJson(/\{[^]*\}/.exec(reply)?.[0] ?? "");
  const { name, prompt, description, startMessages } = fieldsOf(value);
  if (typeof name !== "string" || typeof prompt !== "string" || !name || !prompt) return undefined;
  return {
    name,
    prompt,
    description: textOf(description) ?? "",
    startMessages: Array.isArray(startMessages)
      ? startMessages.filter((message): message is string => typeof message === "string")
      : [],
  };
}
