import { onTestFinished, test } from "vitest";
import { stringify } from "yaml";
import { TestClient } from "#/cloud/chat/test-client";
import { webIdeProjectPath } from "#/pages/client/routes";
import { openApp, startTestCloud } from "./open-app";

test("who has no secret yet makes one where an input needs it, and stays in the workflow", async () => {
  const cloud = await startTestCloud();
  const client = await TestClient.signIn(cloud);
  onTestFinished(() => client.close());
  const key = { handle: "key", json_schema: { contentMediaType: "zavik/secret", type: "string" } };
  const flow = { nodes: [{ node_id: "greet", task: { inputs_def: [key], executor: { name: "nodejs" } } }] };
  await client.procedure("createProject", { projectId: "tea", name: "Tea" });
  await client.procedure("updateProjectFiles", {
    projectId: "tea",
    upsert: { "/app/workspace/subflows/greet/subflow.zv.yaml": stringify(flow) },
    delete: [],
  });
  const { page, shell } = await openApp({ cloud, user: "alex" });
  await page.goto(shell.pageOrigin + webIdeProjectPath("tea"));

  const canvas = page.getByRole("application");
  await canvas.getByRole("button", { name: "key: <unset>" }).click();
  await canvas.getByRole("button", { name: "New", exact: true }).click();
  const dialog = page.getByRole("dialog");
  for (const [name, text] of Object.entries({ "Secret Name": "Mail", Key: "TOKEN", Value: "abc" }))
    await dialog.getByRole("textbox", { name, exact: true }).fill(text);
  await dialog.getByRole("button", { name: "Create" }).click();
  await canvas.getByRole("combobox", { name: "key" }).filter({ hasText: "TOKEN" }).waitFor();
});
