import { expect, test } from "vitest";
import { openApp, startTestCloud } from "./open-app";

test("an input method's Enter sends nothing, and every pasted picture arrives, however large", async () => {
  const { page } = await openApp({ cloud: await startTestCloud(), user: "alex" });
  const field = page.getByPlaceholder("Describe your request here…");
  await field.click();

  const keyboard = await page.context().newCDPSession(page);
  await keyboard.send("Input.imeSetComposition", { text: "ni hao", selectionStart: 6, selectionEnd: 6 });
  const enter = { key: "Enter", code: "Enter", windowsVirtualKeyCode: 13 };
  await keyboard.send("Input.dispatchKeyEvent", { type: "rawKeyDown", ...enter });
  await keyboard.send("Input.dispatchKeyEvent", { type: "keyUp", ...enter });
  await keyboard.send("Input.insertText", { text: "你好" });
  expect(await field.inputValue()).toBe("你好");

  const pictures = page.getByText("image.png", { exact: true });
  for (const [index, side] of [20, 1500].entries()) {
    await field.evaluate(pastePicture, side);
    await pictures.nth(index).waitFor();
  }
  await page.getByRole("button", { name: "Send", exact: true, disabled: false }).click();
  const sent = page.locator('img[src*="/files/"]');
  await sent.nth(1).waitFor();
  const addresses = await sent.evaluateAll((images) =>
    images.map((image) => (image as HTMLImageElement).src),
  );
  expect(new Set(addresses).size).toBe(2);
  expect(addresses.map((address) => address.split("/").at(-1))).toEqual(["image.png", "image.jpg"]);
  expect(await field.inputValue()).toBe("");
});

test("a message comes back to where it was written when the service refuses it, or fails to answer", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("billing", { credits: 0 });
  const { page } = await openApp({ cloud, user: "alex" });
  const field = page.getByPlaceholder("Describe your request here…");
  await field.fill("Why is the sky blue?");
  await field.press("Enter");
  await page.getByText("Not enough credits").waitFor();
  await expect.poll(() => field.inputValue()).toBe("Why is the sky blue?");

  await page.reload();
  await expect.poll(() => field.inputValue()).toBe("Why is the sky blue?");
  await cloud.fault("billing", { credits: 20 });
  await field.press("Enter");
  await page.getByText("Because air scatters").waitFor();
  expect(await field.inputValue()).toBe("");

  await page.getByRole("button", { name: "Stop", exact: true }).waitFor({ state: "detached" });
  await field.fill("/script error-at-end");
  await field.press("Enter");
  await page.getByText("until the very end").waitFor();
  await expect.poll(() => field.inputValue()).toBe("/script error-at-end");
});

test("an example of thousands of lines takes the place of one's own words at once, and undo brings them back", async () => {
  const { page } = await openApp({ cloud: await startTestCloud(), user: "alex" });
  const prompt = "Tea <b>&amp;</b>\n".repeat(3000);
  await page.route("**/rpc/listPromptExamples?*", async (route) => {
    const response = await route.fetch();
    const examples = (await response.json()) as object[];
    await route.fulfill({ response, json: examples.map((example) => ({ ...example, prompt })) });
  });
  await page.reload();
  const field = page.getByPlaceholder("Describe your request here…");
  await field.fill("My own words");
  const example = page.getByRole("button", { name: /^Use: / }).first();
  await example.click();
  await expect.poll(() => field.inputValue()).toBe(prompt);
  await page.keyboard.press("Control+Z");
  await expect.poll(() => field.inputValue()).toBe("My own words");
});

test("the letters of a picture within a text stay out of the field, and are copied and sent with it", async () => {
  const { page } = await openApp({ cloud: await startTestCloud(), user: "alex" });
  const text = `What is ![this](data:image/png;base64,${"iVBO".repeat(5000)}) here?`;
  const field = page.getByPlaceholder("Describe your request here…");
  await field.click();
  await page.evaluate((copied) => navigator.clipboard.writeText(copied), text);
  await page.keyboard.press("Control+V");
  await expect.poll(() => field.inputValue()).toMatch(/^What is .{20,80} here\?$/);
  await page.keyboard.press("Control+A");
  await page.keyboard.press("Control+X");
  await expect.poll(() => field.inputValue()).toBe("");
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(text);
  await page.keyboard.press("Control+Z");
  const shown = await field.inputValue();
  await field.evaluate(pastePicture, 20);
  await page.getByText("image.png", { exact: true }).waitFor();
  expect(await field.inputValue()).toBe(shown);
  await page.getByRole("button", { name: "Send", exact: true, disabled: false }).click();
  await page.getByText("iVBO".repeat(1000)).waitFor();
});

/** Runs in the page. Noise makes a large file of a picture. */
async function pastePicture(field: Element, side: number): Promise<void> {
  const canvas = new OffscreenCanvas(side, side);
  const context = canvas.getContext("2d")!;
  const image = context.createImageData(side, side);
  for (let from = 0; from < image.data.length; from += 65_536) {
    crypto.getRandomValues(image.data.subarray(from, from + 65_536));
  }
  context.putImageData(image, 0, 0);
  const clipboardData = new DataTransfer();
  clipboardData.items.add(new File([await canvas.convertToBlob()], "image.png", { type: "image/png" }));
  field.dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
}
