/*
 * Checks that an agent is read from a bare JSON reply or from between other words, with absent
 * fields filled in, and that one nested inside another record or lacking a prompt counts as none.
 */
import { expect, test } from "vitest";
import { parseGeneratedAgent } from "./agent-generation";

const whole = '{"name":"A","prompt":"P"}';
const read = { name: "A", prompt: "P", description: "", startMessages: [] };

test.each([
  { reply: whole, agent: read },
  { reply: `Here it is:\n\`\`\`json\n${whole}\n\`\`\`\nEnjoy!`, agent: read },
  { reply: `{"name":"A","other":${whole}}`, agent: undefined },
  { reply: '{"name":"A","prompt":""}', agent: undefined },
  { reply: "no agent", agent: undefined },
])("$reply holds $agent", ({ reply, agent }) => {
  expect(parseGeneratedAgent(reply)).toEqual(agent);
});
