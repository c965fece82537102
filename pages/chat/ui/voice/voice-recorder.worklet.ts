import { mixToMono } from "./mix-to-mono";

/** What the thread that renders sound gives a script; the compiler knows only pages. */
declare class AudioWorkletProcessor {
  readonly port: MessagePort;
}
declare function registerProcessor(name: string, processor: new () => AudioWorkletProcessor): void;

/** Hands on what the microphone hears, block by block. */
class VoiceRecorder extends AudioWorkletProcessor {
  process([channels]: readonly (readonly Float32Array[])[]): boolean {
    const block = mixToMono(channels ?? []);
    if (block) this.port.postMessage(block, [block.buffer]);
    return true;
  }
}

registerProcessor("voice-recorder-processor", VoiceRecorder);
