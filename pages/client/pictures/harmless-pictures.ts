import { CachedLoader } from "#/base/cached-loader";
import { fieldsOf } from "#/base/read-fields";
import { requireSuccess, wholeOf } from "#/base/saved-media/transfer";
import { fileNameAt } from "#/base/url-path";
import { ForeignDocument } from "../foreign-documents/foreign-document";
import { actsForUser, foreignPlace, isOwnStorage } from "../own-address";
import { TimedWorker } from "../timed-worker";
import { workerWithPorts } from "../worker-with-ports";
import { isLongData, readLongData } from "./data-picture";
import { type DrawingOrder, type DrawnPicture, serveDrawings } from "./drawing-script";
import { fileAddress } from "./file-address";
import type { ReadPicture } from "./foreign-picture";
import { markMotion } from "./moving-pictures";
import { isVast } from "./picture-measure";
import { likenessOf, mayBeVast } from "./vast-pictures";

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
export const harmlessPictures = readPictures();

/** The same for a picture that moves, where too many do: it stands still. */
export const stillPictures = readPictures(true);

function readPictures(isStill = false): CachedLoader<string, string> {
  return new CachedLoader(
    async (address) => {
      const isForeign = foreignPlace(address) !== undefined;
      const read = await readPicture(address).catch((error: unknown) => {
        if (isForeign || !isDrawing(address)) throw error;
        return undefined; // a drawing in our storage may be there to be seen alone
      });
      if (!read) return address;
      const { file, isVast } = read;
      if (/svg/i.test(file.type)) return framed(await drawElsewhere(file));
      const shown = isStill || isVast ? await likenessOf(file) : file;
      const isKept = isForeign || shown !== file || isLongData(address);
      return isKept ? markMotion(await fileAddress(shown), shown) : address;
    },
    { capacity: 300 },
  );
}

/** A worker reads them: what others send may unfold to a million times as much, for which the page would stop. */
const readElsewhere = workerWithPorts<string, ReadPicture | string>(
  () => new Worker(new URL("./foreign-picture.worker.ts", import.meta.url), { type: "module" }),
);

async function readPicture(address: string): Promise<ReadPicture> {
  const place = foreignPlace(address);
  if (place) {
    const answer = await readElsewhere(place.href);
    if (typeof answer === "string") throw new Error(answer);
    return answer;
  }
  const file = await (isLongData(address) ? readLongData(address) : readOurs(address));
  return { file, isVast: await isVast(file) };
}

async function readOurs(address: string): Promise<Blob> {
  return wholeOf(await requireSuccess(await fetch(address, { credentials: "omit" })));
}

/** The address of a picture that clipboards take: a drawing becomes pixels, and every other picture stays what it is. */
export async function asPixels(address: string): Promise<string> {
  const isNamedSo = !address.startsWith("data:") && /\.svg$/i.test(fileNameAt(address) ?? "");
  if (!isNamedSo && !isDrawing(address)) return address;
  return (await drawElsewhere((await readPicture(address)).file)).pixels;
}

async function drawElsewhere(file: Blob): Promise<DrawnPicture> {
  const drawn = await artist.ask({ drawing: file });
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
