import { persistedCell } from "#/base/persisted-cell";
import { sleep } from "#/base/sleep";
import { TimedWorker, workerHelper } from "#/pages/client/timed-worker";
import { whenIdle } from "#/pages/client/when-idle";
import type { Stretch } from "./find-unknown-letters";
import blank from "./unjudged-letter.ttf?url";
import box from "./unknown-letter.ttf?url";

/** As the style sheet of the theme names it. */
const family = "Unknown letters";
/** Seconds as a rule, and nobody waits for it. */
const limitMs = 300_000;

/** What people meet in any text comes first. */
const common: Stretch = { ranges: "U+80-52f, U+2000-2bff, U+f900-ffff, U+1f000-1faff", every: 1 };
/** Until they have been looked at, in the first seconds, these wait for it unseen. */
const scripts: readonly Stretch[] = [
  { ranges: "U+530-1fff, U+2c00-2e7f", every: 1 },
  { ranges: "U+a000-abff, U+1d000-1efff, U+1fb00-1ffff", every: 1 },
  { ranges: "U+10000-1cfff", every: 16 }, // a font has all letters of an old script, or none
];
/** Hardly a machine lacks those in use, and the others take long: they come when the program has started. */
const chinese: Stretch = { ranges: "U+2e80-9fff, U+ac00-d7ff, U+20000-33fff", every: 1 };
const startMs = 20_000;
/** There are no letters, and no search. */
const empty = "U+34000-dffff, U+e1000-effff";

/** What the last search has found. Fonts come and go, but hardly ever. */
const ranges$ = persistedCell({
  key: "zavik-web-unknown-letters",
  read: (text) => text ?? "",
  write: (ranges) => ranges || undefined,
});

let shown: readonly FontFace[] = [];

/**
 * Gives the letters for which this machine has no font one of ours, which draws the same box for each. Otherwise the browser
 * looks through all its fonts wherever such a letter follows another, and a few lines of them held the page up for a second.
 */
export async function drawUnknownLetters(): Promise<void> {
  const search = new TimedWorker<Stretch, string>(
    workerHelper(
      () => new Worker(new URL("./find-unknown-letters.worker.ts", import.meta.url), { type: "module" }),
    ),
    limitMs,
  );
  const last = ranges$.peek();
  const found: string[] = [];
  try {
    await draw([last], last ? [] : scripts);
    await new Promise<void>((resolve) => whenIdle(resolve));
    if (last && (await search.ask({ ranges: last, every: 32 })) === last) return; // no smaller script has a font of its own
    for (const [index, stretch] of [common, ...scripts].entries()) {
      found.push(await search.ask(stretch));
      await draw(found, scripts.slice(index));
    }
    await sleep(startMs);
    found.push(await search.ask(chinese));
    await draw(found);
    ranges$.set(found.filter(Boolean).join(", "));
  } catch (error) {
    console.warn("[theme] letters without a font were not found", error);
    if (shown[1]) document.fonts.delete(shown[1]); // nobody looks at its letters any more
  } finally {
    search.dispose();
  }
}

async function draw(unknown: readonly string[], unjudged: readonly Stretch[] = []): Promise<void> {
  const faces = [
    new FontFace(family, `url(${box})`, { unicodeRange: [...unknown.filter(Boolean), empty].join(", ") }),
  ];
  if (unjudged.length > 0) {
    const unicodeRange = unjudged.map(({ ranges }) => ranges).join(", ");
    faces.push(new FontFace(family, `url(${blank})`, { unicodeRange }));
  }
  await Promise.all(faces.map((face) => face.load()));
  for (const face of shown) document.fonts.delete(face);
  for (const face of faces) document.fonts.add(face);
  shown = faces;
}
