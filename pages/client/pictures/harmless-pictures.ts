import { CachedLoader } from "#/base/cached-loader";
import { fieldsOf } from "#/base/read-fields";
import { wholeOf } from "#/base/saved-media/transfer";
import { fileNameAt } from "#/base/url-path";
import { ForeignDocument } from "../foreign-documents/foreign-document";
import { actsForUser, foreignPlace, isOwnStorage } from "../own-address";
import { TimedWorker } from "../timed-worker";
import { isLongData, readLongData } from "./data-picture";
import { type DrawingOrder, type DrawnPicture, serveDrawings } from "./drawing-script";
import { fileAddress } from "./file-address";
import { markMotion } from "./moving-pictures";
import { likenessOf, mayBeVast, withinMeasure } from "./vast-pictures";

/** Tells whether an address holds a drawing, or leads to one in our own storage. */
function isDrawing(address: string): boolean {
  // Browsers pass over line breaks and the like in an address.
  const type = address.slice(0, Math.max(0, address.indexOf(","))).replaceAll(/[\0-\x20]/g, "");
  if (/^data:/i.test(type)) return /svg/i.test(type);
  return /\.svg$/i.test(fileNameAt(address) ?? "") && isOwnStorage(address);
}

/** Tells whether a page may show the picture only as `harmlessPictures` has it. */
export function isHarmful(address: string): boolean {
  return isDrawing(address) || mayBeVast(address) || isLongData(address) || actsForUser(address);
}

/**
 * Where the page can show a picture from outside that may be a drawing, or vast. A drawing is a program: a thousand letters
 * can take hours to draw, and the page that shows it waits. So it is drawn elsewhere, and the page gets its pixels. Fails
 * where that takes too long.
 */
export const harmlessPictures = readPictures(withinMeasure);

/** The same for a picture that moves, where too many do: it stands still. */
export const stillPictures = readPictures(likenessOf);

function readPictures(change: (file: Blob) => Promise<Blob>): CachedLoader<string, string> {
  return new CachedLoader(
    async (address) => {
      const isForeign = foreignPlace(address) !== undefined;
      const file = await read(address).catch((error: unknown) => {
        if (isForeign || !isDrawing(address)) throw error;
        return undefined; // a drawing in our storage may be there to be seen alone
      });
      if (file && /svg/i.test(file.type)) return framed(await drawElsewhere(file));
      const shown = file && (await change(file));
      const isKept = isForeign || shown !== file || isLongData(address);
      return shown && isKept ? markMotion(await fileAddress(shown), shown) : address;
    },
    { capacity: 300 },
  );
}

/**
 * In bytes. A picture that never ended would fill the disk, and a drawing goes in one piece to where it is drawn, which holds
 * the page up.
 */
const longest = 50_000_000;

/** Whoever has chosen the address learns neither who looks nor where from. */
async function read(address: string): Promise<Blob> {
  if (isLongData(address)) return readLongData(address);
  const answer = await fetch(address, { credentials: "omit", referrerPolicy: "no-referrer" });
  if (!answer.ok) throw new Error(`${answer.status} ${answer.statusText}`);
  return wholeOf(answer, longest);
}

/** The address of a picture that clipboards take: a drawing becomes pixels, and every other picture stays what it is. */
export async function asPixels(address: string): Promise<string> {
  const isNamedSo = !address.startsWith("data:") && /\.svg$/i.test(fileNameAt(address) ?? "");
  if (!isNamedSo && !isDrawing(address)) return address;
  return (await drawElsewhere(await read(address))).pixels;
}

async function drawElsewhere(file: Blob): Promise<DrawnPicture> {
  const drawn = await artist.ask({ drawing: await file.text() });
  if (!drawn || !/^data:image\/(png|webp);base64,[\w+/=]*$/.test(drawn.pixels))
    throw new Error("Nothing was drawn");
  return drawn;
}

/** Gives the pixels the size that the drawing had. */
function framed({ pixels, ...size }: DrawnPicture): string {
  const [width, height] = [Number(size.width), Number(size.height)];
  const frame = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><image width="${width}" height="${height}" href="${pixels}"/></svg>`;
  return `data:image/svg+xml,${encodeURIComponent(frame)}`;
}

const limitMs = 5000;

const artist = new TimedWorker<DrawingOrder, DrawnPicture | null>(({ answer }) => {
  const studio = new ForeignDocument(
    { html: `<script>(${serveDrawings.toString()})()</script>` },
    {
      onMessage(message) {
        const { drawn } = fieldsOf(message);
        if (drawn !== undefined) answer(drawn as DrawnPicture | null);
      },
    },
  );
  studio.element.inert = true;
  studio.element.style.cssText = "position: fixed; z-index: -1; width: 1px; height: 1px; opacity: 0";
  document.body.append(studio.element);
  return studio;
}, limitMs);
