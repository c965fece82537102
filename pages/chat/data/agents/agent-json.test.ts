/*
 * Checks which texts are refused as an agent's record, and that an edited record yields just the
 * changed fields.
 */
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

test("of an edited record only the changes are sent, whose it is stays, and what was taken out is gone from the service too", () => {
  expect(readAgentJson(agentToJson(agent), agent)).toEqual({});
  const opened = { ...agent, public: true, quickAccessOrder: 1 };
  // `agentId` and `userId` aren't editable, so they are dropped. Fields missing from the text
  // count as changed where the agent had something: "Teaches" becomes an empty string and the
  // order 1 becomes 999. `startMessages` was empty already, so it isn't among the changes.
  const changes = readAgentJson('{"agentId":"b","userId":"bob","name":"B","prompt":"Teach."}', opened);
  expect(changes).toEqual({
    name: "B",
    description: "",
    chatTools: [],
    public: false,
    quickAccessOrder: 999,
  });
});
