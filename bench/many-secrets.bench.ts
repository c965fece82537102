/*
 * Fills a user's vault with 1,000 secrets, then times in the page how long the first of them take
 * to appear, and how long one plain request for the vault takes. Both go over the same slow line,
 * so the ratio shows how much the page adds to a single trip. The medians of seven rounds make the
 * one row.
 */
import { signInTo } from "#/cloud/test-sign-in";
import { secretVaultletPath, vaultletPath } from "#/pages/client/vault-paths";
import type { BenchRow } from "./bench-row";
import { median } from "./compare";
import { openForUser } from "./open-for-user";
import { slowLineTo } from "./slow-line";

const rounds = 7;
const secretCount = 1000;

/** From the click on "Secrets" until the first of them are there, beside a single request on the same slow line. */
export async function run(): Promise<BenchRow[]> {
  // Set inside the callback, which openForUser awaits before it answers, so it is filled by the
  // first round.
  let vaultServiceURL = "";
  const { page, close } = await openForUser(async ({ settings }) => {
    const { PROD } = settings.endpoints;
    const cookie = await signInTo(settings.webAppURL);
    for (let number = 0; number < secretCount; number++) {
      const body = JSON.stringify({ name: `Secret ${number}`, type: "Custom", value: [], updatedAt: number });
      await fetch(PROD.vaultServiceURL + secretVaultletPath, { method: "POST", headers: { cookie }, body });
    }
    // The line is slowed only now, so that the thousand requests above don't wait for it.
    vaultServiceURL = await slowLineTo(PROD.vaultServiceURL);
    return { ...settings, endpoints: { ...settings.endpoints, PROD: { ...PROD, vaultServiceURL } } };
  });
  const ours: number[] = [];
  const baseline: number[] = [];
  for (let round = 0; round < rounds; round++) {
    baseline.push(await page.evaluate(timeRequest, vaultServiceURL + vaultletPath));
    ours.push(await page.evaluate(timeSecrets));
    // Going back and loading anew lets each round click from a fresh page. Waiting for a quiet
    // network keeps leftover requests out of the next baseline.
    await page.goBack();
    await page.reload({ waitUntil: "networkidle" });
  }
  await close();
  return [
    {
      measure: "first of 1,000 secrets on a slow line",
      ours: median(ours),
      baseline: median(baseline),
      unit: "ms",
      bar: 1.5,
    },
  ];
}

/** Runs in the page. */
async function timeSecrets(): Promise<number> {
  // Declared inside because the function is sent to the page as text and can't reach this module.
  const buttonOf = (text: RegExp) =>
    [...document.querySelectorAll("button")].find(({ textContent }) => text.test(textContent));
  const start = performance.now();
  buttonOf(/^Secrets$/)!.click();
  do await new Promise(requestAnimationFrame);
  while (!buttonOf(/^Secret \d/));
  return performance.now() - start;
}

/** Runs in the page. */
async function timeRequest(url: string): Promise<number> {
  const start = performance.now();
  await (await fetch(url, { credentials: "include" })).json();
  return performance.now() - start;
}
