/*
 * Checks how the chat's address is read and followed: a prompt in the query, the way from a
 * project to its conversation and back, and a conversation named by the route. Fakes record the
 * calls, so the order of steps can be compared as well.
 */
import { expect, test } from "vitest";
import { openWorkflowConversation, workflowReturnPath } from "#/pages/client/workflow-conversation";
import { openRouteConversation } from "./open-route-conversation";
import { clearPromptParams, readPromptParam } from "./prompt-parameters";

test("a prompt in the address is read once, as it was written", () => {
  // The blank "prompt" is passed over in favour of "initialPrompt", whose outer spaces survive.
  const query = new URLSearchParams({ prompt: "  ", initialPrompt: " Draw a cat ", workflow: "p1" });
  expect([readPromptParam(query), clearPromptParams(query).toString()]).toEqual([
    " Draw a cat ",
    "workflow=p1",
  ]);
  // Reads the same object again: the prompt must be gone from it, not just from what clearing
  // returned.
  expect(readPromptParam(query)).toBeUndefined();
});

test("a project gets its conversation before the page leaves it, and can be returned to", async () => {
  const steps: string[] = [];
  const project = {
    projectId: "p 1",
    createConversation: async () => "new",
    persistConversationId: async (id: string) => steps.push(`stored ${id}`),
    navigate: (path: string) => steps.push(path),
  };
  await openWorkflowConversation(project);
  // With a conversation id at hand, nothing is created or stored, so this call adds a single step.
  await openWorkflowConversation({ ...project, conversationId: "old" });
  const query = "workflow=p+1&workflowReturn=ide";
  expect(steps).toEqual(["stored new", `/chat/new?${query}`, `/chat/old?${query}`]);
  // The given id is trimmed before it is compared, and its inner space becomes "+" in the query
  // but "%20" in the path. A blank id or a query without the return mark gives no path.
  expect(workflowReturnPath(new URLSearchParams(query), " p 1 ")).toBe("/workflows/p%201");
  expect(workflowReturnPath(new URLSearchParams(query), " ")).toBeUndefined();
  expect(workflowReturnPath(new URLSearchParams("workflow=p1"), "p1")).toBeUndefined();
});

test.each([
  { what: "another one is open", current: "b", failed: false, cancelled: false, opened: ["a"] },
  { what: "it is open already", current: "a", failed: false, cancelled: false, opened: [] },
  { what: "the user has gone on", current: "b", failed: false, cancelled: true, opened: [] },
  { what: "nothing could be loaded", current: "b", failed: true, cancelled: false, opened: [] },
])("the address names a conversation, and $what", async ({ current, failed, cancelled, opened }) => {
  const calls: string[] = [];
  const dataLoaded = failed ? Promise.reject(new Error("offline")) : Promise.resolve();
  const cancel = openRouteConversation({
    routeConversationId: "a",
    dataLoaded,
    getCurrentConversationId: () => current,
    openConversation: (id) => calls.push(id),
  });
  // Cancelling happens before any promise callback can run, as if the user had moved on while data
  // was loading.
  if (cancelled) cancel();
  await dataLoaded.catch(() => {});
  expect(calls).toEqual(opened);
});
