import type { Dispose } from "#/base/lifetime";
import { noop } from "#/base/noop";
import { sleep } from "#/base/sleep";

/** Work that ends with the page, such as uploads. */
interface UnfinishedWork {
  /** How many files would not arrive. */
  readonly count: () => number;
  /** Ends it. Settles when nothing is left behind. */
  readonly giveUp: () => Promise<unknown>;
}

const works = new Set<UnfinishedWork>();
const patienceMs = 5000;

/** While there is any, the browser or the host asks before the page goes. */
export function beginWork(work: UnfinishedWork): Dispose {
  works.add(work);
  globalThis.addEventListener?.("beforeunload", objectToLeaving);
  return () => {
    works.delete(work);
    if (works.size === 0) globalThis.removeEventListener?.("beforeunload", objectToLeaving);
  };
}

const objectToLeaving = (event: Event) => event.preventDefault();

export function countUnfinished(): number {
  return [...works].reduce((sum, { count }) => sum + count(), 0);
}

/** Call it when the user has agreed, and as long as the user may still clean up. */
export async function giveUpWork(): Promise<void> {
  const givenUp = [...works].map(({ giveUp }) => giveUp().catch(noop));
  await Promise.race([Promise.all(givenUp), sleep(patienceMs)]);
}
