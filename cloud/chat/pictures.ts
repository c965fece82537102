/*
 * Paints landscapes as PNG files from nothing but the name and size in their address.
 * pictureAddress writes both into a file name, and paintPicture reads them back, paints and keeps
 * the result for later requests. The name seeds the random numbers, so the same file name gives
 * the same picture after a restart too. Painting yields a function from a pixel to its colour,
 * which encodePng calls row by row.
 */
import { setImmediate as nextTurn } from "node:timers/promises";
import { promisify } from "node:util";
import { crc32, deflate } from "node:zlib";
import { LruMap } from "#/base/lru-map";
import { seededRandom } from "#/base/seeded-random";
import type { DeploymentSettings } from "#/contracts/deployment";
import { HttpError } from "../http/http-error";

/**
 * Parts run from 0 to 255 and may be fractions until encodePng rounds them.
 */
type Colour = readonly [red: number, green: number, blue: number];

/** From the top of the sky to its foot, the light in it, and the hills from far to near. */
interface Mood {
  readonly sky: readonly [Colour, Colour];
  readonly light: Colour;
  readonly hills: readonly [Colour, Colour];
}

/**
 * Each string holds five hex colours in a fixed order: top of the sky, foot of the sky, light, far
 * hills, near hills.
 */
const moods = [
  mood("262c5c f4a274 ffe2b2 966c86 1a1c36"),
  mood("68aad0 f8e8ce fffae2 9cbcbe 225254"),
  mood("141a3e 5674a0 eef0fa 405880 0a0e22"),
  mood("ec8c7e fce0b0 fff6d6 d68c80 542842"),
  mood("7ebeb6 ecf2d6 fffce8 94be9e 1c4238"),
  mood("5c4e96 fab2be ffe8e0 a07cac 281e4e"),
];

const layers = 5;

/** Where a painted picture can be fetched. The name decides what it looks like. */
export function pictureAddress(
  settings: DeploymentSettings,
  name: string,
  width: number,
  height: number,
): string {
  // Letters and digits of all scripts stay, and each run of anything else becomes one hyphen: "A
  // quiet lake at dusk" turns into "a-quiet-lake-at-dusk". Only the last 60 characters are kept.
  const slug = name
    .toLowerCase()
    .replaceAll(/[^\p{L}\p{N}]+/gu, "-")
    .slice(-60);
  // Width and height must be whole numbers of two to four digits, or paint won't recognise the
  // address.
  return `${settings.endpoints.PROD.cloudStoragePublicDomain}/pictures/${encodeURIComponent(slug)}-${width}x${height}.png`;
}

/** Pages ask for the same pictures whenever they load, and each takes a moment to paint. */
const painted = new LruMap<string, Promise<Buffer>>(100);

/** The PNG file behind such an address. */
export function paintPicture(fileName: string): Promise<Buffer> {
  // The promise is stored, not the finished file, so requests that arrive during the painting
  // share it.
  const picture = painted.get(fileName) ?? paint(fileName);
  painted.set(fileName, picture);
  return picture;
}

async function paint(fileName: string): Promise<Buffer> {
  // The name may contain hyphens itself, because the first group takes as much as it can:
  // "a-b-640x400.png" gives "a-b", 640 and 400.
  const [, name = "", width, height] = /^(.+)-(\d{2,4})x(\d{2,4})\.png$/.exec(fileName) ?? [];
  if (!width || !height) throw new HttpError(404, `There is no picture ${fileName}`, "NOT_FOUND");
  return encodePng(Number(width), Number(height), paintLandscape(name, Number(width), Number(height)));
}

/** Rows of hills before a lit sky, over a lake that mirrors them. */
function paintLandscape(name: string, width: number, height: number): (x: number, y: number) => Colour {
  // The order of the random() calls below is part of each picture: one more or one fewer changes
  // everything drawn after it. The size isn't in the seed, so another size keeps mood and
  // composition.
  const random = seededRandom(crc32(name));
  const {
    sky: [high, low],
    light,
    hills,
  } = moods[Math.floor(random() * moods.length)]!;
  // The shore lies at 62 to 74 percent of the height; y grows downwards.
  const shore = height * (0.62 + random() * 0.12);
  const sun = {
    x: width * (0.2 + random() * 0.6),
    y: shore * (0.25 + random() * 0.35),
    size: height * 0.045,
  };
  // Later ridges are nearer and lower: their greatest height falls from 0.42 of the shore line to
  // about 0.13. The last argument gives the nearer ones tighter waves.
  const ridges = Array.from({ length: layers }, (_, layer) =>
    drawRidge(random, width, shore, shore * (0.42 - (layer * 0.36) / layers), 1 + layer),
  );

  const scene = (x: number, y: number): Colour => {
    // The last ridge whose crest lies above the point is the nearest one, and it hides those
    // behind. With none, the point is in the sky.
    const layer = ridges.findLastIndex((ridge) => y > ridge[x]!);
    if (layer < 0) {
      const distance = Math.sqrt((x - sun.x) ** 2 + (y - sun.y) ** 2);
      const sky = mix(high, low, Math.min(y / (shore * 0.9), 1));
      // Softens the sun's edge over 1.5 pixels: half strength exactly at the radius, nothing from
      // 0.75 pixels outside it.
      const disc = clamp((sun.size - distance) / 1.5 + 0.5);
      // The glow begins at 0.55 and fades with distance. Taking the larger of the two keeps the
      // disc itself at full light.
      return mix(sky, light, Math.max(disc, 0.55 * Math.exp(-distance / (height * 0.22))));
    }
    const hill = mix(hills[0], hills[1], layer / (layers - 1));
    // Mist thickens from the crest downwards to at most a half; the next line weakens it for near
    // hills, to a tenth for the nearest.
    const mist = clamp((y - ridges[layer]![x]!) / (shore * 0.34)) * 0.5;
    return mix(hill, low, mist * (1 - layer / layers));
  };

  return (x, y) => {
    if (y < shore) return scene(x, y);
    const depth = y - shore;
    const ripple = Math.sin(depth * 0.9 + Math.sin(x * 0.02 + depth * 0.35) * 2) * (1 + depth * 0.03);
    // The column has to be a whole number within the picture, as the ridges are looked up by it.
    // The factor 1.35 climbs faster than the depth grows, which squeezes the reflection.
    const mirrored = scene(
      clampTo(Math.round(x + ripple * 2), width - 1),
      Math.max(shore - depth * 1.35 + ripple, 0),
    );
    // The water takes on the near hills' colour, from 0.18 at the shore towards 0.58 at the lower
    // edge.
    return mix(mirrored, hills[1], 0.18 + (0.4 * depth) / (height - shore));
  };
}

/** The height of a row of hills at each column. */
function drawRidge(random: () => number, width: number, shore: number, top: number, steps: number): number[] {
  // Higher frequencies get smaller waves, so they roughen the outline without changing its broad
  // shape.
  const waves = [1, 2.3, 5.1, 11, 23].map((frequency) => ({
    frequency: frequency * (0.8 + random() * 0.4) * (1 + steps * 0.12),
    shift: random() * 7,
    size: 1 / frequency ** 0.9,
  }));
  return Array.from({ length: width }, (_, x) => {
    const place = (x / width) * Math.PI;
    const wave = waves.reduce(
      (sum, { frequency, shift, size }) => sum + Math.sin(place * frequency + shift) * size,
      0,
    );
    // The clamp keeps the crest between the shore and `top` above it; where the waves cancel out,
    // it stands at 0.55 of that.
    return shore - top * clamp(0.55 + wave * 0.28);
  });
}

async function encodePng(
  width: number,
  height: number,
  colourAt: (x: number, y: number) => Colour,
): Promise<Buffer> {
  // One byte for the row's filter, then three for each pixel.
  const rowLength = 1 + width * 3;
  const pixels = Buffer.alloc(rowLength * height);
  for (let y = 0; y < height; y++) {
    // Painting would otherwise hold up the event loop until the last row. A picture with 400 rows
    // pauses seven times.
    if (y % 64 === 0) await nextTurn(); // replies go on meanwhile
    pixels[y * rowLength] = 1; // each byte is stored as the difference to the pixel on its left
    let left: Colour = [0, 0, 0];
    for (let x = 0; x < width; x++) {
      const colour = colourAt(x, y).map(Math.round) as unknown as Colour;
      for (let part = 0; part < 3; part++) {
        // A Buffer keeps the lowest 8 bits, as this filter requires: a step from 20 to 10 is
        // stored as 246, and the reader gets 10 back by adding modulo 256.
        pixels[y * rowLength + 1 + x * 3 + part] = colour[part]! - left[part]!;
      }
      left = colour;
    }
  }
  const header = Buffer.from([0, 0, 0, 0, 0, 0, 0, 0, 8, 2, 0, 0, 0]); // 8 bits for each of three colours
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  return Buffer.concat([
    Buffer.from("\x89PNG\r\n\x1a\n", "latin1"),
    pngChunk("IHDR", header),
    pngChunk("IDAT", await promisify(deflate)(pixels)),
    pngChunk("IEND", Buffer.alloc(0)),
  ]);
}

/**
 * Length, type, data and checksum, as PNG orders them. The checksum covers type and data but not
 * the length.
 */
function pngChunk(type: string, data: Buffer): Buffer {
  const content = Buffer.concat([Buffer.from(type, "latin1"), data]);
  const [length, check] = [Buffer.alloc(4), Buffer.alloc(4)];
  length.writeUInt32BE(data.length);
  check.writeUInt32BE(crc32(content));
  return Buffer.concat([length, content, check]);
}

function mood(colours: string): Mood {
  const [high, low, light, far, near] = colours.split(" ").map((colour): Colour => {
    // "262c5c" gives 38, 44 and 92.
    const [red = 0, green = 0, blue = 0] = Buffer.from(colour, "hex");
    return [red, green, blue];
  });
  return { sky: [high!, low!], light: light!, hills: [far!, near!] };
}

/**
 * A share of 0 gives `from`, and 1 gives `to`. It isn't limited here, so callers keep it in that
 * range.
 */
function mix(from: Colour, to: Colour, share: number): Colour {
  return [
    from[0] + (to[0] - from[0]) * share,
    from[1] + (to[1] - from[1]) * share,
    from[2] + (to[2] - from[2]) * share,
  ];
}

function clamp(value: number): number {
  return clampTo(value, 1);
}

function clampTo(value: number, most: number): number {
  return Math.min(Math.max(value, 0), most);
}
