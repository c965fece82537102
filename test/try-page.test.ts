/*
 * Follows tasks on the page where a single block is tried out, from the entered values to the
 * result. The first test steers the cloud's queue while it uses the page, so that one task can be
 * paused, resumed and finished, and a second one fails. The other test puts a made-up result in
 * place of the cloud's answer and checks what each value in it may lead to.
 */
import { expect, test } from "vitest";
import { routes } from "#/pages/client/routes";
import { openApp, startTestCloud } from "./open-app";

test("a block that was looked for runs with one's own values, past a paused queue, and tells why it fails", async () => {
  const cloud = await startTestCloud();
  // The long queue keeps the task from running, so there is time to open the history and pause it.
  await cloud.fault("cloud-tasks", { queueSeconds: 600 });
  const { page } = await openApp({ cloud, user: "alex" });
  // Names have to match in full, as "Run" would otherwise also find a longer name that contains
  // it.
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
  const { height = 800 } = page.viewportSize() ?? {};
  // The history is open during both changes of width and has to be usable afterwards.
  for (const width of [700, 1200]) await page.setViewportSize({ width, height });
  // The button in the history only raises a question, and the button of the same name in the
  // alertdialog confirms it.
  const change = async (action: string) => {
    await history.getByRole("button", { name: action }).click();
    await page.getByRole("alertdialog").getByRole("button", { name: action }).click();
  };
  await change("Pause Task");
  await history.getByRole("button", { name: "Resume Task" }).waitFor();
  // This has to come before the resume, or the task would go back into the long queue.
  await cloud.fault("cloud-tasks", { queueSeconds: 0, seconds: 0 });
  await change("Resume Task");
  const task = history.getByRole("article", { name: "Translate text" });
  // Either name will do, so the step doesn't depend on how far the task has got.
  await task.getByRole("button", { name: /Go to Task Page|View Result/ }).click();
  await result.getByText("早上好，祝你旅途愉快！").waitFor();

  // What was entered is there to be changed.
  await cloud.fault("cloud-tasks", { queueSeconds: 0, seconds: 0, failure: "The text is too short" });
  await result.getByRole("button", { name: "Back" }).click();
  expect(await page.getByLabel("The text").inputValue()).toBe("Good morning");
  await press("Run");
  await result.getByText("The text is too short").waitFor();

  // The address keeps the task, and the service the star.
  await page.reload();
  await result.getByText("The text is too short").waitFor();
  await page.getByRole("button", { name: "Remove Favorite" }).waitFor();
});

test("a result leads to the web and to the user's own files, and nowhere else", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("user-files", { add: ["my notes/tea.txt"] });
  const file = "/zavik-driver/zavik-storage/my notes/tea.txt";
  const picture = "/zavik-driver/zavik-storage/lake.png";
  // Two storage paths, a script address and a web address within a sentence. Of these only the web
  // address may become a link; the path of the file becomes a button, and the script gets no
  // button at all.
  const resultData = { file, picture, script: "javascript:alert(1)", words: "see https://a.test/tea" };
  await cloud.fault("answer", {
    path: "/v3/users/me/tasks/some/result",
    body: { status: "success", resultData },
  });
  const { page, shell } = await openApp({ cloud, user: "alex" });
  await page.goto(`${shell.pageOrigin}${routes.try}/translator?taskId=some`);
  const result = page.getByRole("region", { name: "Result" });
  await result.getByText("Image failed to load").waitFor(); // without a click: it would be one's own
  await result.getByText("Response Data").click();
  await expect
    .poll(() => result.getByRole("link").allTextContents())
    .toEqual(["https://a.test/tea", "View Logs"]);
  expect(await result.getByRole("button", { name: "javascript" }).count()).toBe(0);
  await result.getByRole("button", { name: file }).click();
  // A recorded call is its name followed by its arguments, so index 1 of the latest one is the
  // address that was to be opened.
  const opened = () => shell.desktop.calls.findLast(([name]) => name === "openExternal")?.[1] as string;
  await expect.poll(opened).toBeDefined();
  // The folder's name has a space in it, and the text that comes back shows that the address still
  // leads to the right file.
  expect(await (await fetch(opened())).text()).toBe("This is my notes/tea.txt.\n");
});
