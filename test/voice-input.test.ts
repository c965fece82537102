/*
 * Records speech in the application and checks where the recognized text lands and whether the
 * microphones are released. watchMicrophones wraps the browser's getUserMedia inside the page and
 * keeps each opened track on `window`, where openMicrophones reads their states. As a reload wipes
 * both, the wrapper has to be installed after the last reload and before the first recording. The
 * first test cancels at three stages, retries after a refusal and leaves the page while recording;
 * the second speaks into one gap of an agent's sample message.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { signInTo } from "#/cloud/test-sign-in";
import { button } from "./button";
import { openApp, startTestCloud } from "./open-app";

test("what is said stands where the cursor stood, and cancelling leaves no microphone on", async () => {
  const cloud = await startTestCloud();
  const { page } = await openApp({ cloud, user: "alex" });
  await page.evaluate(watchMicrophones);
  const field = page.getByPlaceholder("Describe your request here…");
  await field.fill("First: Thank you");
  await field.press("Home");
  // Six presses from the start put the cursor at 6, between "First:" and " Thank you". The
  // recognized text must go there with a space of its own before it, while the old space ends up
  // behind it.
  for (const _ of "First:") await field.press("ArrowRight");

  // Before the browser answers, while it records, and while the clip is recognized.
  await page.evaluate(() => void (window.holdMicrophone = true));
  // The microphone is open by now, but the page hasn't been handed its stream. It gets the stream
  // only after the cancelling, once the hold is lifted, and has to stop it even then.
  await button(page, "Voice input").click();
  await button(page, "Cancel voice input").click();
  await page.evaluate(() => void (window.holdMicrophone = false));
  await expect.poll(() => page.evaluate(openMicrophones)).toEqual(["ended"]);
  await button(page, "Voice input").click();
  // The button exists before recording has begun and is marked busy until then, so its name alone
  // wouldn't be enough to wait for.
  await button(page, "Stop voice input").and(page.locator(":not([aria-busy])")).waitFor();
  // The list grows by one entry for each opening, in order: the first was cancelled, the second is
  // recording.
  expect(await page.evaluate(openMicrophones)).toEqual(["ended", "live"]);
  await button(page, "Cancel voice input").click();
  await record(page);
  await button(page, "Cancel voice recognition").click();
  expect(await page.evaluate(openMicrophones)).toEqual(["ended", "ended", "ended"]);

  await cloud.fault("answer", { service: "speech", method: "POST", status: 429 });
  await record(page);
  await page.getByRole("alert").getByText("Voice recognition is busy").waitFor();
  // Moving the cursor to the end also shows that the retried text goes to where the cursor was at
  // the time of recording, not to where it is now.
  await field.press("End"); // the clip is still there
  await button(page, "Retry voice recognition: Voice recognition is busy. Try again later.").press("Enter");
  await expect.poll(() => field.inputValue()).toBe("First: Draw a quiet harbour at dusk, please. Thank you");

  // Whoever goes elsewhere is no longer heard.
  for (const elsewhere of ["New Chat", "Skills"]) {
    await button(page, "Voice input").click();
    await button(page, "Stop voice input").and(page.locator(":not([aria-busy])")).waitFor();
    await button(page, elsewhere).click();
    await expect.poll(() => page.evaluate(openMicrophones)).not.toContain("live");
  }
  await button(page, "New Chat").click();

  await page.evaluate(() => {
    // Replaces the watching wrapper too, so nothing is added to `microphones` from here on.
    // Browsers reject with NotAllowedError when permission is denied.
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException("", "NotAllowedError"));
  });
  await button(page, "Voice input").click();
  await page.getByText("Microphone recording is not available.").waitFor();
  await field.press("!");
  await button(page, "Send").waitFor();
  expect(await page.getByRole("alert").count()).toBe(0);
});

test("what is said into an agent's sample message fills in the place where the cursor was", async () => {
  const cloud = await startTestCloud();
  const { page } = await openApp({ cloud, user: "alex" });
  // Reads as "Write to [whom] about [what]", with two gaps to tell apart.
  const slotConfig = [
    { type: "text", value: "Write to " },
    { type: "input", props: { placeholder: "whom" } },
    { type: "text", value: " about " },
    { type: "input", props: { placeholder: "what" } },
  ];
  // The same user as in the application, so that the agent made by this direct request turns up
  // there.
  const cookie = await signInTo(cloud.settings.webAppURL, "alex");
  const answer = await fetch(`${cloud.settings.endpoints.PROD.chatDataServiceURL}/createAgent`, {
    method: "POST",
    headers: { cookie, "content-type": "application/json" },
    body: JSON.stringify({ agentId: "scribe", name: "Scribe", slotConfig }),
  });
  expect(answer.status, await answer.text()).toBe(200);
  await page.reload();
  // Only after the reload, which would have thrown the wrapper away.
  await page.evaluate(watchMicrophones);
  await button(page, "Agents").click();
  await page.getByRole("main").getByRole("button", { name: "New Chat" }).click();
  await page.getByLabel("what", { exact: true }).click();
  await record(page);
  await expect.poll(() => page.getByLabel("what", { exact: true }).inputValue()).toContain("harbour");
  expect(await page.getByLabel("whom").inputValue()).toBe("");
});

/**
 * Waits until the clock shows 0:01 to 0:09, so the clip is never empty; 0:00 doesn't match. It
 * returns once recording is stopped, and waiting for the recognition is up to the caller.
 */
async function record(page: Page): Promise<void> {
  await button(page, "Voice input").click();
  await page.getByText(/^0:0[1-9]$/).waitFor();
  await button(page, "Stop voice input").click();
}

declare global {
  interface Window {
    microphones: MediaStreamTrack[];
    holdMicrophone: boolean;
  }
}

/** Runs in the page. Remembers each microphone that was opened, and can let one wait for the user's consent. */
function watchMicrophones(): void {
  const devices = navigator.mediaDevices;
  // getUserMedia throws when it is called without its own object, hence the bind.
  const open = devices.getUserMedia.bind(devices);
  window.microphones = [];
  devices.getUserMedia = async (wanted) => {
    const stream = await open(wanted);
    // Noted before the hold, so that a track counts as open even while the page is still waiting
    // for it.
    window.microphones.push(...stream.getTracks());
    while (window.holdMicrophone) await new Promise(requestAnimationFrame);
    return stream;
  };
}

/**
 * Runs in the page as well, so it can use nothing from this module. A track is "live" until it is
 * stopped, then "ended".
 */
const openMicrophones = () => window.microphones.map(({ readyState }) => readyState);
