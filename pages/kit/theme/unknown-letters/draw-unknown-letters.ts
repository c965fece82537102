import { persistedCell } from "#/base/persisted-cell";
import { TimedWorker, workerHelper } from "#/pages/client/timed-worker";
import { whenIdle } from "#/pages/client/when-idle";
import box from "./unknown-letter.ttf?url";

/** As the style sheet of the theme names it. */
const family = "Unknown letters";
/** Seconds as a rule, and nobody waits for it. */
const limitMs = 300_000;

/** What the last search has found. Fonts come and go, but hardly ever. */
const ranges$ = persistedCell({
  key: "zavik-web-unknown-letters",
  read: (text) => text ?? "",
  write: (ranges) => ranges || undefined,
});

let shown: FontFace | undefined;

/**
 * Gives the letters for which this machine has no font one of ours, which draws the same box for each. Otherwise the browser
 * looks through all its fonts wherever such a letter follows another, and a few lines of them held the page up for a second.
 */
export async function drawUnknownLetters(): Promise<void> {
  try {
    await draw(ranges$.peek());
    await new Promise<void>((resolve) => whenIdle(resolve));
    const ranges = await search();
    if (ranges === ranges$.peek()) return;
    ranges$.set(ranges);
    await draw(ranges);
  } catch (error) {
    console.warn("[theme] letters without a font were not found", error);
  }
}

async function search(): Promise<string> {
  const worker = new TimedWorker<string, string>(
    workerHelper(
      () => new Worker(new URL("./find-unknown-letters.worker.ts", import.meta.url), { type: "module" }),
    ),
    limitMs,
  );
  try {
    return await worker.ask(ranges$.peek());
  } finally {
    worker.dispose();
  }
}

async function draw(ranges: string): Promise<void> {
  const face = ranges ? new FontFace(family, `url(${box})`, { unicodeRange: ranges }) : undefined;
  await face?.load();
  if (shown) document.fonts.delete(shown);
  if (face) document.fonts.add(face);
  shown = face;
}
