import { useEffect, useRef, useState } from "react";
import { drawBars } from "./draw-bars";
import type { Recording } from "./microphone";
import { VoiceMeter } from "./voice-meter";
import styles from "./voice-waveform.module.css";

interface VoiceWaveformProps {
  /** What is heard. When it ends, its last moments stay. */
  readonly recording: Recording | undefined;
}

/** Shows that one is heard, and for how long. */
export function VoiceWaveform({ recording }: VoiceWaveformProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const [seconds, setSeconds] = useState(0);
  const bars = useRef<readonly number[]>([]);

  useEffect(() => {
    const shown = canvas.current!;
    const observer = new ResizeObserver(() => drawBars(shown, bars.current));
    observer.observe(shown);
    return () => observer.disconnect();
  }, []);

  useEffect(() => {
    if (!recording) return;
    const meter = new VoiceMeter();
    const startedAt = performance.now();
    let frame = requestAnimationFrame(function measure() {
      const now = performance.now();
      if (meter.hear(recording.listen(), now)) {
        bars.current = meter.bars;
        drawBars(canvas.current!, meter.bars);
        setSeconds(Math.floor((now - startedAt) / 1000));
      }
      frame = requestAnimationFrame(measure);
    });
    return () => cancelAnimationFrame(frame);
  }, [recording]);

  return (
    <>
      <canvas ref={canvas} className={styles.canvas} aria-hidden />
      <span className={styles.duration}>{formatVoiceDuration(seconds)}</span>
    </>
  );
}

function formatVoiceDuration(seconds: number): string {
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;
}
