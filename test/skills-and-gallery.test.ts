/*
 * Takes a ready prompt to the chat from two places, the gallery and the skill cards, with a test
 * cloud behind the page. Both tests meet in the message field: one follows a prompt and its
 * picture through a reload to the answer, the other reads the websocket frames to learn which
 * skills went with each message.
 */
import { expect, test } from "vitest";
import { routes } from "#/pages/client/routes";
import { openApp, startTestCloud } from "./open-app";

test("a prompt of the gallery becomes a picture", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 20 });
  // The fault is used up after two requests to the feed, so Retry can bring the list, and the
  // gallery opens without trouble after the reload.
  await cloud.fault("answer", { service: "prompt-feed", times: 2, status: 503 });
  const { page } = await openApp({ cloud, user: "alex" });
  await page.getByRole("button", { name: "Gallery" }).click();
  await page.getByRole("button", { name: "Retry" }).click(); // a failure is not kept
  await page.getByRole("button", { name: "Use: A fjord in Norway, cut from paper" }).click();

  const field = page.getByPlaceholder("Describe your request here…");
  await expect.poll(() => field.inputValue()).toContain("A fjord in Norway");
  // Another one takes its place, with its picture.
  await page.reload();
  await page.getByRole("button", { name: "Gallery" }).click();
  await page.getByRole("button", { name: "Use: Lake Como, cut from paper" }).click();
  await expect.poll(() => field.inputValue()).toContain("Lake Como");
  await page.getByTitle("lake-como").first().waitFor();
  // Counting at once is enough, because the wait before it has shown that the new picture is in
  // place.
  expect(await page.getByTitle("a-fjord-in-norway").count()).toBe(0);
  await field.press("Enter");
  await page.getByText("Tell me what to change").waitFor();
  expect(await page.locator('img[src*="/pictures/"]').count()).toBeGreaterThan(1);
});

test("a skill that is picked by its card goes with the next message alone", async () => {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 20 });
  const { page } = await openApp({ cloud, user: "alex" });
  const sent: unknown[] = [];
  page.on("websocket", (socket) =>
    socket.on("framesent", ({ payload }) => {
      const { method, params } = JSON.parse(String(payload));
      if (method === "chat.completion") sent.push(params.builtInSkills);
    }),
  );
  // The listener hears only of sockets that open after it was added, so the page is loaded again
  // to make it connect anew.
  await page.reload();
  await page.getByRole("button", { name: "Skills" }).click();
  // This switch turns a skill off, and that skill is the one the second message lists under
  // exclude.
  await page.getByRole("switch", { name: "Toggle Ecommerce Size Images" }).click();
  await page.getByRole("button", { name: "Ecommerce Scene Images" }).press("Enter");
  await page.waitForURL(`**${routes.chat}`);

  const field = page.getByPlaceholder("Describe your request here…");
  await expect.poll(() => field.inputValue()).toBe('Use the "Ecommerce Scene Images" skill: ');
  for (const message of ["hello", "hello again"]) {
    await field.fill(message);
    await page.getByRole("button", { name: "Send", exact: true, disabled: false }).click();
  }
  await expect
    .poll(() => sent)
    .toEqual([
      { mode: "include", skillNames: ["ecommerce-scene-images", "image-generation"] },
      { mode: "exclude", skillNames: ["ecommerce-size-images"] },
    ]);
});
