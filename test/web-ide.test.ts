/*
 * Works on projects in the web IDE and checks that they outlast reloads, refused saves and slow
 * package information. The first test does everything by hand in the page: it makes a project and
 * a block, adds a package, copies the block and removes the original. The second writes a finished
 * project straight to the cloud before the application opens, then holds back the package
 * information to compare a step before and after its arrival.
 */
import type { Page } from "playwright-core";
import { expect, onTestFinished, test } from "vitest";
import { stringify } from "yaml";
import { TestClient } from "#/cloud/chat/test-client";
import { webIdeProjectPath } from "#/pages/client/routes";
import { button } from "./button";
import { openApp, startTestCloud } from "./open-app";

async function chooseIn(page: Page, row: string, item: string): Promise<void> {
  // The name is matched exactly because a row is named by title and folder: "Write a post post"
  // must not also match the row of post-copy.
  await page.getByRole("button", { name: row, exact: true }).first().click({ button: "right" });
  await page.getByRole("menuitem", { name: item, exact: true }).click();
}

test("a project is made, filled with blocks and packages, and found again as it was left", async () => {
  const cloud = await startTestCloud();
  const { page } = await openApp({ cloud, user: "alex" });
  await button(page, "Workflow").click();
  await button(page, "New Workflow").click();
  await page.getByRole("textbox", { name: "Project name" }).fill("Weather post");
  await page.keyboard.press("Enter");
  await button(page, "Expand").click();

  const blocks = page.getByRole("region", { name: "Shared Blocks" });
  await button(blocks, "Create").click();
  // The space makes this name invalid. The form must stay open with its hint, so that the field
  // can be filled again.
  await page.getByRole("textbox", { name: "Dir name" }).fill("two words");
  await page.keyboard.press("Enter");
  await page.getByText("letters, numbers, underscores").waitFor();
  await page.getByRole("textbox", { name: "Dir name" }).fill("post");
  await page.getByRole("textbox", { name: "Display title" }).fill("Write a post");
  await page.keyboard.press("Enter");
  await page.getByRole("application").waitFor();

  const packages = page.getByRole("region", { name: "Dependencies" });
  await button(packages, "Add").click();
  await page.getByRole("searchbox").fill("weather");
  await page.getByRole("button", { name: /^Weather/ }).click();
  await button(page, "Select this ToolPack").click();
  await packages.getByText("Forecast").waitFor();

  // So many times that attempts the page makes by itself are refused too and the notice stays
  // until the fault is lifted with `times: 0`.
  await cloud.fault("answer", { path: "/rpc/updateProjectFiles", times: 1000, status: 503 });
  await chooseIn(page, "Write a post post", "Copy Block");
  // The copy is listed although saving it has just been refused: the page shows the change first
  // and stores it afterwards.
  await blocks.getByText("post-copy").waitFor();
  const unsaved = page.getByRole("status").filter({ hasText: "Your changes aren't saved yet." });
  await unsaved.waitFor();
  await cloud.fault("answer", { times: 0 });
  await button(unsaved, "Retry").click();
  await unsaved.waitFor({ state: "hidden" });
  // The copy is the open block, so the step lands there and not in the original.
  await packages.getByText("Forecast").dragTo(page.getByRole("application"));
  await page.getByRole("application").getByTitle("Forecast #1").first().waitFor({ state: "attached" });
  await packages.getByRole("button", { name: /^Delete/ }).click();
  const question = page.getByRole("alertdialog");
  // The question names the step that still uses the package. Cancel must leave both in place, as
  // the check after the reload shows.
  await question.getByText("Forecast #1").waitFor();
  await button(question, "Cancel").click();
  await page.reload(); // opens the block again that was open, not the first one
  await page.getByRole("application").getByTitle("Forecast #1").first().waitFor({ state: "attached" });
  await chooseIn(page, "Write a post post", "Remove Block");
  await button(question, "Remove Block").click();

  await page.reload();
  // The original is gone, and the step in the copy must have survived that.
  await page.getByRole("application").getByTitle("Forecast #1").first().waitFor({ state: "attached" });
  expect(await blocks.getByRole("listitem").allInnerTexts()).toHaveLength(1);
});

test("steps wait for their packages at their full height, and have their links when these are there", async () => {
  const cloud = await startTestCloud();
  const client = await TestClient.signIn(cloud);
  onTestFinished(() => client.close());
  const projectId = "post";
  await client.procedure("createProject", { projectId, name: "Post" });
  // Links the flow's input `city` to the step's input `place`. This is the one link that the last
  // line of the test waits for.
  const place = { handle: "place", from_flow: [{ input_handle: "city" }] };
  const subflow = {
    inputs_def: [{ handle: "city" }],
    nodes: [{ node_id: "forecast", task: "weather::forecast", inputs_from: [place] }],
  };
  await client.procedure("updateProjectFiles", {
    projectId,
    upsert: {
      "/app/workspace/package.zv.yaml": "dependencies: {weather: 0.4.0}",
      "/app/workspace/subflows/main/subflow.zv.yaml": stringify(subflow),
    },
  });
  const { page, shell } = await openApp({ cloud, user: "alex" });
  // The promise's callback runs at once, so letCome is set before anything can call it; the `!`
  // tells the compiler so.
  let letCome!: () => void;
  const mayCome = new Promise<void>((resolve) => (letCome = resolve));
  // Installed before the page is opened, or the first requests would slip past. Once letCome has
  // been called, later requests pass without delay.
  await page.route("**/-/zavik/package-info/**", async (info) => {
    await mayCome;
    await info.continue();
  });
  await page.goto(shell.pageOrigin + webIdeProjectPath(projectId));
  const node = page.locator('.react-flow__node[data-id$="forecast"]');
  // offsetHeight leaves out the canvas's zoom, which getBoundingClientRect would include, so a
  // change of zoom between the two measurements doesn't matter.
  const height = () => node.evaluate((element) => (element as HTMLElement).offsetHeight);
  await node.getByText("Installing").waitFor({ state: "attached" });
  const former = await height();
  letCome();
  await node.locator("[data-section=inputs]").waitFor({ state: "attached" });
  // If the height changed when the inputs appear, the steps around it would no longer fit the
  // places they were given.
  expect(await height()).toBe(former);
  await page.locator(".react-flow__edge").waitFor({ state: "attached" });
});
