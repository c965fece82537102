import { DisposableBag } from "#/base/lifetime";
import { noop } from "#/base/noop";
import { encodeWav } from "./encode-wav";
// oxlint-disable-next-line import/default -- the build makes the address
import recorderUrl from "./voice-recorder.worklet?worker&url";

/** A microphone that is heard. */
export interface Recording {
  /** The last moment, to measure it. */
  readonly listen: () => Float32Array;
  /** What was said so far. */
  readonly clip: () => Blob;
}

/** Records until the signal comes. A microphone that opens later than that is let go at once. */
export async function openMicrophone(signal: AbortSignal): Promise<Recording> {
  const bag = new DisposableBag();
  signal.addEventListener("abort", () => bag.dispose());
  const stream = await navigator.mediaDevices.getUserMedia({
    audio: { echoCancellation: true, noiseSuppression: true },
  });
  bag.add(() => stream.getTracks().forEach((track) => track.stop()));
  signal.throwIfAborted();

  const context = new AudioContext();
  bag.add(() => void context.close().catch(noop));
  await context.audioWorklet.addModule(recorderUrl);
  signal.throwIfAborted();

  const blocks: Float32Array[] = [];
  const recorder = new AudioWorkletNode(context, "voice-recorder-processor");
  recorder.port.onmessage = ({ data }) => blocks.push(data as Float32Array);
  const analyser = new AnalyserNode(context, { fftSize: 1024 });
  const moment = new Float32Array(analyser.fftSize);
  const source = context.createMediaStreamSource(stream);
  source.connect(analyser);
  // Only what leads to the loudspeakers is rendered, so it leads there unheard.
  source
    .connect(recorder)
    .connect(new GainNode(context, { gain: 0 }))
    .connect(context.destination);
  return {
    listen() {
      analyser.getFloatTimeDomainData(moment);
      return moment;
    },
    clip: () => encodeWav(blocks, context.sampleRate),
  };
}
