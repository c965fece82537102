import { isWebAddress } from "#/base/web-address";
import { beginningOf } from "./data-picture";
import { sniffBeginning, sniffMotion } from "./image-size";
import { mostUnfolded } from "./picture-measure";

/** In points. A smaller one alone never matters. */
const worthAsking = 3_000_000;

/** What moves on the page, the latest last, and what lets it stand still. */
const moving = new Map<HTMLImageElement, () => void>();

const pointsOf = ({ naturalWidth, naturalHeight }: HTMLImageElement) => naturalWidth * naturalHeight;

/** Stands behind the address of a file of ours that moves, so that the page needn't read it again. */
const mark = "#moves";

export async function markMotion(address: string, file: Blob): Promise<string> {
  return (await movesIn(file.stream())) ? address + mark : address;
}

const movesIn = async (content: AsyncIterable<Uint8Array>) =>
  (await sniffBeginning(content, sniffMotion)) !== false;

/** Tells whether an address holds a picture that moves, or leads to such a file of ours. */
function movesByItself(address: string): boolean {
  const head = /^data:/i.test(address) && beginningOf(address);
  return head ? sniffMotion(head) !== false : address.endsWith(mark);
}

interface WatchedPicture {
  /** Puts a still picture in its place. */
  readonly hold: () => void;
  /** It may be seen. */
  readonly show: () => void;
}

/**
 * Looks at a picture that has loaded. One that moves is unfolded again for each of its frames: so the latest go on that have
 * no more points together than one picture may have, and each other is held.
 */
export function watchMotion(image: HTMLImageElement, address: string, { hold, show }: WatchedPicture): void {
  const move = () => {
    makeRoomFor(image, hold);
    if (image.hasAttribute("src")) show();
  };
  if (movesByItself(address)) return move();
  if (!isWebAddress(address) || !mayMatter(image)) return show();
  // To know it, the page has to ask for it again.
  moves(address).then(
    (isMoving) => (isMoving ? move() : show()),
    show, // its host lets nobody read it
  );
}

function mayMatter(image: HTMLImageElement): boolean {
  if (pointsOf(image) < worthAsking) return false;
  let shown = 0;
  for (const each of Array.from(document.getElementsByTagName("img"))) shown += pointsOf(each);
  return shown > mostUnfolded;
}

async function moves(address: string): Promise<boolean> {
  const { body } = await fetch(address, { credentials: "omit", referrerPolicy: "no-referrer" });
  return body !== null && movesIn(body);
}

function makeRoomFor(image: HTMLImageElement, hold: () => void): void {
  moving.delete(image);
  for (const each of moving.keys()) if (!each.isConnected) moving.delete(each);
  moving.set(image, hold);
  let points = 0;
  for (const [each, holdEach] of [...moving].toReversed()) {
    points += pointsOf(each);
    if (points <= mostUnfolded) continue;
    moving.delete(each);
    each.removeAttribute("src"); // before anything more of it is drawn
    holdEach();
  }
}
