import { createFile, MP4BoxBuffer, type Track } from "mp4box";
import { isListening } from "#/pages/client/timed-worker";

addEventListener("message", ({ data: head }: MessageEvent<Uint8Array<ArrayBuffer>>) =>
  postMessage(tracksIn(head) ?? null),
);
postMessage(isListening);

/** How the tracks of an MP4 file are coded, and how large its picture is, if its beginning tells it. */
function tracksIn(head: Uint8Array<ArrayBuffer>): string | undefined {
  const file = createFile();
  let found: string | undefined;
  file.onReady = ({ tracks, videoTracks: [film] }) => {
    const size = film && sidesOf(film).join(" x ");
    found = [tracks.map(({ codec }) => codec).join(", "), size].filter(Boolean).join(" • ");
  };
  file.appendBuffer(MP4BoxBuffer.fromArrayBuffer(head.buffer, 0));
  return found;
}

/** As the film is shown: a phone that is held upright writes it lying, and how to turn it. */
function sidesOf({ track_width: width, track_height: height, matrix }: Track): readonly number[] {
  return matrix[0] === 0 && matrix[1] !== 0 ? [height, width] : [width, height];
}
