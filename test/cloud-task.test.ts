import { expect, test } from "vitest";
import { openApp, startTestCloud } from "./open-app";
import { say } from "./say";

test("a package is fetched, and its block's task is followed through the queue to the picture it makes", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("cloud-tasks", { seconds: 0.5 });
  const { page } = await openApp({ cloud, user: "alex" });
  await say(page, "install a package");
  await page.getByText("Cut out, resize and brand product pictures in one go.").waitFor();

  const task = page.getByTestId("long-running-task-card");
  await task.getByText("Queued").waitFor();
  await cloud.fault("answer", { path: "/v3/users/me/tasks/*/result", status: 404 });
  await task.getByText("Completed").waitFor();
  await expect
    .poll(() => task.locator("img").evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBe(1024);

  await cloud.fault("cloud-tasks", { seconds: 0, failure: "The picture is too dark" });
  await say(page, "install a package");
  await task.last().getByText("The picture is too dark").waitFor();
  expect(await task.last().getByRole("link", { name: "View Logs" }).getAttribute("href")).toMatch(
    /\/cloud-function\/task-logs\/reply-[\w-]+$/,
  );
});
