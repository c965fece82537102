import { expect, test } from "vitest";
import { openApp, startTestCloud } from "./open-app";

test("a workflow is made by talking, changed by hand and changed by talking again", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 5 });
  const { page } = await openApp({ cloud, user: "alex" });
  const button = (name: string) => page.getByRole("button", { name, exact: true });
  const sender = page.getByPlaceholder("Describe your request here…");
  await sender.waitFor();
  await page.evaluate(() => localStorage.setItem("zavik-web-experimental", "true"));
  await page.reload();
  await sender.fill("How do I make a good cup of tea?");
  await button("Send").click();
  await page.getByRole("heading", { name: "Water and time" }).waitFor();
  await sender.fill("What I was about to say");

  const makeWorkflow = button("🔧 Make a workflow of this");
  await makeWorkflow.click();
  const done = page.getByText("Done: the workflow has a new step");
  await done.waitFor();
  const written = () =>
    page
      .locator(".react-flow__node")
      .locator("input, textarea")
      .evaluateAll((fields) => fields.map((field) => (field as HTMLInputElement).value));
  const question = page.locator(".react-flow__node textarea");
  await question.fill("Why do people like {{text}}?");
  await cloud.fault("billing", { credits: 0 });
  await page.getByPlaceholder("Describe the workflow you want to build...").fill("Split it into a list");
  await button("Send").click();
  // What the service refuses comes back to the sender.
  await page.getByText("Not enough credits").waitFor();
  await cloud.fault("billing", { credits: 20 });
  await button("Send").click();
  const all = expect.arrayContaining(["Why do people like {{text}}?", "Split it into a list"]);
  await expect.poll(written).toEqual(all);

  // The conversation waits as it was. The workflow comes back from the cloud, and nothing is asked for once more.
  await done.nth(1).waitFor();
  await button("Back to chat").click();
  await expect.poll(() => makeWorkflow.evaluate((element) => element === document.activeElement)).toBe(true);
  expect(await sender.inputValue()).toBe("What I was about to say");
  await page.reload();
  await makeWorkflow.click();
  await expect.poll(written).toEqual(all);
  await done.nth(1).waitFor();
  expect(await done.count()).toBe(2);

  // All of it is in view, though the steps are drawn before their packages are known.
  const nodes = page.locator(".react-flow__node");
  const cutOff = () =>
    nodes.evaluateAll((all) => all.filter((node) => node.getBoundingClientRect().right > innerWidth).length);
  await expect.poll(cutOff).toBe(0);

  // A narrow window shows one of them, which leads to the other.
  await page.setViewportSize({ width: 900, height: 700 });
  await button("Workflow Assistant").click();
  await done.last().waitFor();
  await nodes.first().waitFor({ state: "hidden" });
  await button("View Workflow").click();
  await nodes.first().waitFor();
  await done.last().waitFor({ state: "hidden" });

  // The assistant may want to know something first.
  await button("Workflow Assistant").click();
  await page.getByPlaceholder("Describe the workflow you want to build...").fill("/script questions");
  await button("Send").click();
  for (const answer of ["A friend", "Cooking"]) await page.getByLabel(answer).click();
  await button("1 unanswered").click();
  await page.getByLabel("Up to 20").click();
  await button("Submit Answers").click();
  await page.getByText("You said: A friend; Cooking; Up to 20").waitFor();
});
