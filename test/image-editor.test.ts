/*
 * Drives the image editor twice: first in the whole app, from a picture made in a chat through
 * edits that succeed, fail and finish after the editor is gone, then alone on a test page whose
 * bench keeps what would be sent. The first test counts thumbnails and picture addresses to tell
 * when a result has arrived. The second moves the mouse over real screen positions and reads the
 * sent attachments and input text back.
 */
import { expect, test } from "vitest";
import type { Point } from "#/pages/chat/ui/image-editor/size";
import { button } from "./button";
import { openApp, startTestCloud } from "./open-app";
import { openTestPage } from "./open-test-page";
import type * as imageEditor from "./pages/image-editor";
import { say } from "./say";
import { typingField } from "./typing-field";

declare const bench: typeof imageEditor;

test("a picture is changed in the editor, and what comes back is changed further", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 5 });
  const { page } = await openApp({ cloud, user: "alex" });
  await say(page, "How do I make a good cup of tea?");
  await page.getByRole("heading", { name: "Water and time" }).waitFor();
  await button(page, "New Chat").click();
  await say(page, "Draw a quiet lake at dusk");
  const made = page.getByTestId("connector-result-image");
  await made.click();
  await page.getByRole("dialog", { name: "Pictures" }).getByRole("button", { name: "Edit image" }).click();

  const editor = page.getByRole("region", { name: "Edit image" });
  const thumbnails = editor.getByRole("button").getByRole("img");
  await editor.getByPlaceholder("Edit this image...").waitFor();
  await typingField(page).pressSequentially("More stars");
  await page.keyboard.press("Control+Enter");
  await expect.poll(() => thumbnails.count()).toBe(2);
  await expect.poll(() => made.count()).toBe(2);
  const addresses = () =>
    made.locator("img").evaluateAll((images) => images.map((image) => (image as HTMLImageElement).src));
  const former = await addresses();

  // The notice of the first edit must be gone, or the wait for it further down would be met by the
  // old one.
  const isSent = page.getByText("Image edit request sent.");
  await isSent.waitFor({ state: "detached" });

  // An edit that is refused says so here, and can be sent again.
  await cloud.fault("billing", { credits: 0 });
  await typingField(page).fill("Fewer stars");
  await page.keyboard.press("Enter");
  await editor.getByText("Not enough credits").waitFor();
  await cloud.fault("billing", { credits: 20 });
  expect(await typingField(page).inputValue()).toBe("Fewer stars");

  // The next one reaches its conversation though another one is open by then, and the editor is gone.
  await cloud.fault("answer", { path: "*/create-multipart-upload", delay: 2000 });
  await button(page, "Rotate left").click();
  await button(page, "Send edit request").click();
  await editor.getByText("Uploading image...").waitFor();
  await page.goBack();
  await editor.waitFor({ state: "detached" });
  await page.getByRole("heading", { name: "Water and time" }).waitFor();
  await isSent.waitFor();
  await page.goForward();
  // Addresses known before this edit are left out, so exactly one new picture must have come.
  await expect.poll(async () => (await addresses()).filter((url) => !former.includes(url)).length).toBe(1);
});

test("what the brush marks goes along as a second picture, and what the frame adds as numbers", async () => {
  const page = await openTestPage("image-editor");
  await page.evaluate(() => bench.open());
  const { mouse } = page;
  const drag = async (from: Point, to: Point) => {
    await mouse.move(from.x, from.y);
    await mouse.down();
    await mouse.move(to.x, to.y, { steps: 4 });
    await mouse.up();
  };

  await button(page, "Erase").click();
  const { x, y, width, height } = (await page.getByRole("img", { name: "Image to edit" }).boundingBox())!;
  const middle = { x: x + width / 2, y: y + height / 2 };
  await drag({ x: x + width / 4, y: middle.y }, middle);
  await button(page, "Erase selected area").click();
  await expect.poll(() => page.evaluate(() => bench.sent.length)).toBe(1);
  // The second attachment is the mask. The stroke ran at half height from a quarter of the width
  // to the middle. With a picture of 800 by 400, as the sizes at the end imply, that is x 200 to
  // 400 at y 200, so 300 is marked and 600 is not.
  const [marked, free] = await page.evaluate(async () => {
    const { url } = bench.sent[0]!.attachments[1]!;
    return [await bench.colourAt(url!, 300, 200), await bench.colourAt(url!, 600, 200)];
  });
  expect(free).toEqual([255, 255, 255]);
  expect(marked![0]! - marked![1]!).toBeGreaterThan(80);

  await button(page, "Back to tools").click();
  await button(page, "Outpaint").click();
  const corner = (await page.getByRole("button", { name: "Outpaint" }).last().boundingBox())!;
  // Pulling by a tenth of the width adds 10% on the right: 800 becomes 880, and the height stays
  // 400.
  await drag({ x: corner.x + 8, y: corner.y + 8 }, { x: corner.x + 8 + width / 10, y: corner.y + 8 });
  await button(page, "Generate with new size").click();
  await expect.poll(() => page.evaluate(() => bench.sent.length)).toBe(2);
  const input = await page.evaluate(() => bench.sent[1]!.input);
  expect(input).toContain("target an output around 880*400 pixels");
  expect(input).toContain("left 0.0%, right 10.0%, top 0.0%, bottom 0.0%");
});
