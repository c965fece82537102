import { expect, test } from "vitest";
import { sleep } from "#/base/sleep";
import type { CloudProject } from "#/pages/client/cloud-project";
import { RequestError } from "#/pages/client/request-error";
import { workflowProject } from "./workflow-project";

const named: CloudProject = { id: "named", name: "Tea" };
const found: CloudProject = { id: "found", name: "Tea", conversationId: "c" };
const failure = (status: number) => new RequestError("Request failed", status);

test.each([
  ["the named one", { named, found }, "named"],
  ["that of the conversation when the named one is gone", { named: failure(404), found }, "found"],
  ["a new one when the conversation has none", { named: failure(404), found: undefined }, "created"],
  ["none when the named one can't be asked for", { named: failure(500), found: undefined }, "Request failed"],
  ["none when the conversation's can't be", { named: failure(404), found: failure(502) }, "Request failed"],
  [
    "none for a conversation that isn't there",
    { named: failure(404), found: undefined, isGone: true },
    "There is no conversation c",
  ],
])("whoever asks for a workflow's project gets %s", async (_, answers, expected) => {
  const created: string[] = [];
  // Errors are given as plain values and thrown only here. The sleep keeps each lookup pending, so
  // the second ask arrives while the first is still under way.
  const answer = async <T>(value: T | Error): Promise<T> => {
    await sleep(0);
    if (value instanceof Error) throw value;
    return value;
  };
  const projects = {
    getProject: () => answer<CloudProject>(answers.named),
    getProjectByConversationId: () => answer<CloudProject | undefined>(answers.found),
    createProject: async (fields: Omit<CloudProject, "id">) => {
      created.push(fields.name);
      return answer({ id: "created", ...fields });
    },
  };
  // The mere presence of the key counts, not its value.
  const conversations = { findConversation: () => answer(!("isGone" in answers)) };
  const ask = () =>
    workflowProject("c", { projects, conversations }, "named").then(
      ({ id }) => id,
      ({ message }: Error) => message,
    );
  expect(await Promise.all([ask(), ask()])).toEqual([expected, expected]);
  // Two asks at once may create only one project. Each passes its own stores object, so they can't
  // be joined by that object's identity.
  expect(created.length).toBe(expected === "created" ? 1 : 0);
});
