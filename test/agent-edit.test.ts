/*
 * Follows one user between a workflow of their own and those that belong to conversations. The
 * test first stores two projects and a conversation through a client, then opens the app as the
 * same cloud's user and works through its buttons. It goes from the own workflow to the assistant
 * and back, then finds the assistant's conversation again under the project's name. At the end it
 * deletes the other conversation and expects that conversation's workflow to remain.
 */
import { expect, onTestFinished, test } from "vitest";
import { TestClient } from "#/cloud/chat/test-client";
import { webIdeProjectPath } from "#/pages/client/routes";
import { openApp, startTestCloud } from "./open-app";

test("the assistant's workflow and people's own lead to each other, and both outlive their conversations", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 5 });
  const client = await TestClient.signIn(cloud);
  onTestFinished(() => client.close());
  await client.procedure("createProject", { projectId: "tea", name: "Tea" });
  // This file gives the project "Tea" a subflow "brew" with the single step "cups", by which the
  // test knows the own workflow again.
  await client.procedure("updateProjectFiles", {
    projectId: "tea",
    upsert: { "/app/workspace/subflows/brew/subflow.zv.yaml": "nodes: [{node_id: cups, values: []}]" },
    delete: [],
  });
  await client.procedure("createConversation", { conversationId: "talk", title: "What to cook" });
  // Tied to the conversation "talk" and hidden at first. Once that conversation is deleted, the
  // project has to be found under Workflow.
  const cooking = { projectId: "cook", name: "Cooking", conversationId: "talk", hidden: true };
  await client.procedure("createProject", cooking);
  const { page, shell } = await openApp({ cloud, user: "alex" });
  const button = (name: string) => page.getByRole("button", { name, exact: true });
  const heading = (name: string) => page.getByRole("heading", { name, exact: true });
  const ownStep = page.getByRole("group", { name: "cups" });

  await button("Workflow").click();
  await ownStep.waitFor();
  await button("Agent Edit").click();
  await heading("brew").waitFor();
  await page.getByPlaceholder("Describe the workflow you want to build...").fill("Write a poem about it");
  await button("Send").click();
  await heading("From the conversation").waitFor();
  await page.getByText("New", { exact: true }).waitFor();
  await button("Back: brew").click();
  await ownStep.waitFor();
  await button("View Workflow").click();
  await heading("From the conversation").waitFor();
  // A page in an answer puts steps on the way back, too.
  const steps = () => page.evaluate(() => history.length);
  const before = await steps();
  await page.evaluate(() => {
    const frame = document.createElement("iframe");
    frame.src = "/frames/foreign.html";
    // The timeout lets the load event finish. A change of address during loading would replace the
    // frame's entry in the history instead of adding one.
    const goOn = () => setTimeout(() => (frame.src += "#further"));
    frame.addEventListener("load", goOn, { once: true }); // that step tells of a load, too
    document.body.append(frame);
  });
  // One step more than before, from the frame's "#further". "Back to chat" must still lead to the
  // project's page, not merely one step back within the frame.
  await expect.poll(steps).toBe(before + 1);
  await button("Back to chat").click();
  await expect.poll(() => page.url()).toBe(shell.pageOrigin + webIdeProjectPath("tea"));

  // Its conversation goes by its name, and leads to what was said.
  await button("New Chat").click();
  await button("Tea").click();
  await page.getByText("Done: the workflow has a new step").waitFor();
  await button("Back to chat").click();

  await button("What to cook").hover();
  // The last button in the conversation's row opens the menu that has "Delete".
  await page.locator('[data-conversation-key="talk"]').getByRole("button").last().click();
  await page.getByRole("menuitem", { name: "Delete" }).click();
  await page.getByText('Its workflow "Cooking" stays').waitFor();
  await page.getByRole("alertdialog").getByRole("button", { name: "Delete" }).click();
  await button("What to cook").waitFor({ state: "detached" });
  await button("Workflow").click();
  await button("Cooking").waitFor();
});
