import { expect, test } from "vitest";
import { openApp, startTestCloud } from "./open-app";

test("a block that was looked for runs with one's own values, past a paused queue, and tells why it fails", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 0.01 });
  const { page } = await openApp({ cloud, user: "alex" });
  const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
  await press("Applets");
  await page.getByRole("tab", { name: "Community" }).click();
  await page.getByPlaceholder("Search").fill("transl");
  await page.getByTitle(/^Translator/).click();
  await press("Favorite");
  await page.getByLabel("The text").fill("Good morning");
  await press("Run");
  const result = page.getByRole("region", { name: "Result" });
  await result.getByText("Queuing").first().waitFor();

  await press("Task History");
  const history = page.getByRole("dialog", { name: "Task History" });
  const change = async (action: string) => {
    await history.getByRole("button", { name: action }).click();
    await page.getByRole("alertdialog").getByRole("button", { name: action }).click();
  };
  await change("Pause Task");
  await history.getByRole("button", { name: "Resume Task" }).waitFor();
  await cloud.fault("pace", { factor: 100 });
  await change("Resume Task");
  await history.getByRole("article", { name: "Translate text" }).getByText("Success").waitFor();
  await history.getByRole("button", { name: "View Result" }).first().click();
  await result.getByText("早上好，祝你旅途愉快！").waitFor();

  // What was entered is there to be changed.
  await cloud.fault("cloud-tasks", { failure: "The text is too short" });
  await result.getByRole("button", { name: "Back" }).click();
  expect(await page.getByLabel("The text").inputValue()).toBe("Good morning");
  await press("Run");
  await result.getByText("The text is too short").waitFor();

  // The address keeps the task, and the service the star.
  await page.reload();
  await result.getByText("The text is too short").waitFor();
  await page.getByRole("button", { name: "Remove Favorite" }).waitFor();
});
