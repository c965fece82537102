/*
 * Takes one applet from the choice of its block to a finished run, with failures on the way.
 * Faults set in the test cloud make the saving and the first run fail, and a paused queue holds
 * the second run while the page is reloaded. Finally the test checks the result, the kept input
 * and a link that names a version of a block.
 */
import { expect, test } from "vitest";
import { openApp, startTestCloud } from "./open-app";

test("a block is kept as an applet, fails, runs again over a restart, and is still there with all that was said", async () => {
  const cloud = await startTestCloud();
  const { page } = await openApp({ cloud, user: "alex" });
  const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
  await press("My Applets");
  await press("New Applet");
  const picker = page.getByRole("dialog", { name: "Select a block" });
  await picker.getByPlaceholder("Search").fill("translat");
  await picker.getByText("Translate text").click();
  await cloud.fault("answer", { path: "*/createApplet", status: 500 });
  await press("Choose this Block");
  await page.getByRole("alert").waitFor();
  // The picker has to be still open after the failure, so that the same button can be pressed
  // again.
  await press("Choose this Block");

  const applet = page.getByRole("dialog", { name: "Translate text" });
  await applet.getByRole("textbox").first().fill("Good morning");
  await applet.getByRole("tab", { name: "Settings" }).click();
  await applet.getByLabel("Title").fill("To Chinese");
  // Leaves the tab and comes back before submitting, to see that the title typed there isn't lost.
  await applet.getByRole("tab", { name: "Inputs" }).click();
  await applet.getByRole("tab", { name: "Settings" }).click();
  await press("Submit");
  // The dialog is called by the applet's title, so the locator with the old name no longer finds
  // it.
  const named = page.getByRole("dialog", { name: "To Chinese" });
  await named.getByLabel("Into this language").click();
  await page.getByRole("option", { name: "中文" }).click();
  await cloud.fault("cloud-tasks", { seconds: 0, failure: "The dictionary is closed" });
  await press("Run");
  await named.getByText("The dictionary is closed").waitFor();

  await page.keyboard.press("Escape");
  const card = page.getByRole("article").filter({ hasText: "To Chinese" });
  // Closing the dialog has to bring the focus back into the applet's card, for people who use the
  // keyboard.
  await card.locator(":focus").waitFor();
  await cloud.fault("cloud-tasks", { seconds: 0 });
  // Asks from within the page, so that the user's cookies go with the request.
  const tellQueue = (step: "pause" | "resume") =>
    page.evaluate(
      async (url) => void (await fetch(url, { method: "POST", credentials: "include" })),
      `${cloud.settings.endpoints.PROD.cloudTaskURL}/v3/users/me/${step}`,
    );
  // Tasks take 0 seconds here, so without the pause the run could be over before the reload.
  await tellQueue("pause");
  await press("Run To Chinese");
  await card.getByRole("progressbar").waitFor();
  await page.reload();
  await card.getByRole("progressbar").waitFor();
  await tellQueue("resume");
  await page.getByText('Run completed: Applet "To Chinese"').waitFor();
  await card.getByText("To Chinese").click();
  await named.getByText("早上好，祝你旅途愉快！").waitFor();
  await press("Run");
  await named.getByRole("progressbar").waitFor();
  await named.getByRole("tab", { name: "Inputs" }).click();
  // The text was entered before the failure and the reload, and has to be there still.
  expect(await named.getByRole("textbox").first().inputValue()).toBe("Good morning");

  // A link that names an older version leads to the one that is offered.
  await page.goto(
    `${new URL(page.url()).origin}/applets?packageId=image-studio-0.0.1&blockName=resize-image`,
  );
  await picker.getByRole("button", { name: "Choose this Block" }).waitFor();
});
