import { type ReactNode, useRef } from "react";
import { useWasSeen } from "./use-was-seen";

interface WhenSeenProps {
  /** What is near from the start is drawn at once. */
  readonly isFarOff: boolean;
  /** How high it probably is. */
  readonly lines: number;
  readonly children: ReactNode;
}

/** Draws something when it comes into sight, and keeps a place for it until then. */
export function WhenSeen({ isFarOff, lines, children }: WhenSeenProps) {
  const place = useRef<HTMLDivElement>(null);
  const wasSeen = useWasSeen(place, isFarOff);
  return wasSeen ? children : <div ref={place} style={{ height: `${lines}lh` }} />;
}
