import { expect, test } from "vitest";
import { openWorkflowConversation, workflowReturnPath } from "./workflow-conversation";

test("a project gets its conversation before the page leaves it, and can be returned to", async () => {
  const steps: string[] = [];
  const project = {
    projectId: "p 1",
    createConversation: async () => "new",
    persistConversationId: async (id: string) => steps.push(`stored ${id}`),
    navigate: (path: string) => steps.push(path),
  };
  await openWorkflowConversation(project);
  await openWorkflowConversation({ ...project, conversationId: "old" });
  const query = "workflow=p+1&workflowReturn=ide";
  expect(steps).toEqual(["stored new", `/chat/new?${query}`, `/chat/old?${query}`]);
  expect(workflowReturnPath(new URLSearchParams(query), " p 1 ")).toBe("/workflows/p%201");
  expect(workflowReturnPath(new URLSearchParams(query), " ")).toBeUndefined();
  expect(workflowReturnPath(new URLSearchParams("workflow=p1"), "p1")).toBeUndefined();
});
