import { createFile, MP4BoxBuffer, type Track } from "mp4box";

/** Films that tell about themselves only after so much aren't worth it. */
const mostBytes = 4_000_000;

/** How the tracks of an MP4 file are coded, and how large its picture is. Reads no more of it than that takes. */
export async function describeTracks(
  content: AsyncIterable<Uint8Array<ArrayBuffer>>,
): Promise<string | undefined> {
  const file = createFile();
  let found: string | undefined;
  file.onReady = ({ tracks, videoTracks: [film] }) => {
    const size = film && sidesOf(film).join(" x ");
    found = [tracks.map(({ codec }) => codec).join(", "), size].filter(Boolean).join(" • ");
  };
  let position = 0;
  for await (const bytes of content) {
    file.appendBuffer(MP4BoxBuffer.fromArrayBuffer(bytes.slice().buffer, position));
    position += bytes.length;
    if (found !== undefined || position > mostBytes) break;
  }
  return found;
}

/** As the film is shown: a phone that is held upright writes it lying, and how to turn it. */
function sidesOf({ track_width: width, track_height: height, matrix }: Track): readonly number[] {
  return matrix[0] === 0 && matrix[1] !== 0 ? [height, width] : [width, height];
}
