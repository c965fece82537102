import { onTestFinished, test } from "vitest";
import { stringify } from "yaml";
import { TestClient } from "#/cloud/chat/test-client";
import { webIdeProjectPath } from "#/pages/client/routes";
import { openApp, startTestCloud } from "./open-app";

test("who has no secret yet gets from an input that needs one to the vault, and back", async () => {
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
  await page.getByRole("button", { name: "New Item" }).first().waitFor();
  await page.goBack();
  await canvas.getByRole("button", { name: "New", exact: true }).waitFor();
});
