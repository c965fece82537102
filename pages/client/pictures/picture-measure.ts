import { wholeOf } from "#/base/saved-media/transfer";
import { comesInScans, sniffImageSize, sniffPackedProfile } from "./image-size";

/**
 * In points. A picture of 50 KB can have hundreds of millions. The browser has to unfold them all to draw the least of them,
 * and beyond this measure it shows nothing else in that time, even where a picture may come later than what is around it.
 */
export const mostUnfolded = 12_000_000;

/** In bytes. To know the colours of a PNG, browsers unfold all that it tells of them, though 8 KB may become 8 MB. */
const longestProfile = 100_000;

/** Tells whether a picture takes long to draw. */
export async function isVast(file: Blob): Promise<boolean> {
  const bytes = new Uint8Array(await file.arrayBuffer());
  return hasTooMuchToUnfold(bytes) || (await hasVastProfile(bytes));
}

function hasTooMuchToUnfold(file: Uint8Array): boolean {
  const size = sniffImageSize(file);
  if (!size) return true; // browsers learn new kinds
  if (size.width * size.height <= mostUnfolded) return false;
  return size.type !== "jpeg" || comesInScans(file); // other photographs are unfolded only as far as one sees them
}

async function hasVastProfile(file: Uint8Array): Promise<boolean> {
  const packed = sniffPackedProfile(file);
  if (!packed) return false;
  let read = 0;
  // In pieces of which none becomes more than the measure.
  const pieces = new ReadableStream<BufferSource>({
    pull(controller) {
      if (read < packed.length) controller.enqueue(packed.slice(read, (read += 100)));
      else controller.close();
    },
  });
  const unpacked = pieces.pipeThrough(new DecompressionStream("deflate"));
  return wholeOf(new Response(unpacked), longestProfile).then(
    () => false,
    () => true,
  );
}
