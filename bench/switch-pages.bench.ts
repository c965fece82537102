import type { BenchRow } from "./bench-row";
import { median } from "./compare";
import { openForUser } from "./open-for-user";

const rounds = 20;
/** A tenth of a second feels like no time at all. */
const atOnceMs = 100;

/** From the click on a page of the side navigation until the page is painted. */
export async function run(): Promise<BenchRow[]> {
  const { page, close } = await openForUser();
  const times: number[] = [];
  for (let round = 0; round < rounds; round++) {
    for (const name of ["Skills", "Gallery"]) times.push(await page.evaluate(timeSwitch, name));
  }
  await close();
  return [
    { measure: "switch between two pages", ours: median(times), baseline: atOnceMs, unit: "ms", bar: 1 },
  ];
}

/** Runs in the page. */
async function timeSwitch(name: string): Promise<number> {
  const button = [...document.querySelectorAll("nav button")].find(({ textContent }) => textContent === name);
  const isThere = () => document.querySelector("h1")?.textContent === name;
  const start = performance.now();
  (button as HTMLElement).click();
  do await new Promise(requestAnimationFrame);
  while (!isThere());
  // The first task after a frame comes when it is painted.
  await new Promise((resolve) => setTimeout(resolve));
  return performance.now() - start;
}
