/*
 * Opens two workflows and checks that the page's address follows the choice, and that the general
 * address leads back to the one last opened. The projects are made through a client before the
 * application starts, so its list is complete from the beginning.
 */
import { expect, onTestFinished, test } from "vitest";
import { TestClient } from "#/cloud/chat/test-client";
import { routes, webIdeProjectPath } from "#/pages/client/routes";
import { openApp, startTestCloud } from "./open-app";

test("each workflow has an address, to which its page leads back, and one that is gone says so", async () => {
  const cloud = await startTestCloud();
  const client = await TestClient.signIn(cloud);
  onTestFinished(() => client.close());
  for (const name of ["coffee", "tea"]) await client.procedure("createProject", { projectId: name, name });
  const { page, shell } = await openApp({ cloud, user: "alex" });
  const button = (name: string) => page.getByRole("button", { name, exact: true });
  // Polled, because the address changes some time after the click.
  const isAt = (projectId: string) =>
    expect.poll(() => page.url()).toBe(shell.pageOrigin + webIdeProjectPath(projectId));

  await page.setViewportSize({ width: 1700, height: 900 }); // the list of workflows stands beside them
  await button("Workflow").click();
  await isAt("coffee");
  await button("tea").click();
  await isAt("tea");
  await button("New Chat").click();
  await button("Workflow").click();
  await isAt("tea");

  await page.goto(shell.pageOrigin + webIdeProjectPath("gone"));
  await page.getByText("isn't there any more").waitFor();
  // The missing project must not be remembered as the last one: the page goes back to "tea", and
  // so does the general address below.
  await isAt("tea");
  await page.goto(shell.pageOrigin + routes.webIde);
  await isAt("tea");
});
