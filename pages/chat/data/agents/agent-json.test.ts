import { expect, test } from "vitest";
import type { ChatAgent } from "../transport/chat-agent";
import { agentToJson, readAgentJson } from "./agent-json";

const agent: ChatAgent = {
  agentId: "a",
  userId: "ann",
  author: "Ann",
  name: "Teacher",
  prompt: "Teach.",
  description: "Teaches",
  chatTools: ["tool"],
  startMessages: [],
  createdAt: 1,
  isOfficial: false,
};

test.each([
  { json: "null" },
  { json: "5" },
  { json: "{}" },
  { json: '{"name":"","prompt":""}' },
  { json: '{"name":"A","prompt":5}' },
  { json: '{"name":"A","prompt":"","chatTools":"all"}' },
  { json: '{"name":"A","prompt":"","description":{}}' },
])("$json is no agent", ({ json }) => {
  expect(readAgentJson(json, agent)).toBeUndefined();
});

test("an edited record keeps its owner, and what was taken out of it is gone from the service too", () => {
  expect(readAgentJson(agentToJson(agent), agent)).toEqual(agent);
  const edited = readAgentJson('{"agentId":"b","userId":"bob","name":"B","prompt":""}', {
    ...agent,
    public: true,
    quickAccessOrder: 1,
  });
  expect(edited).toEqual({
    ...agent,
    name: "B",
    prompt: "",
    description: "",
    chatTools: [],
    public: false,
    quickAccessOrder: 999,
  });
});
