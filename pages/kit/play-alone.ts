/*
 * Keeps one reference, shared by the whole module, to the media element that started last, so that
 * starting another one pauses it.
 */
import type { SyntheticEvent } from "react";

let playing: HTMLMediaElement | undefined;

/** Silences what has played so far. */
export function playAlone({ currentTarget }: SyntheticEvent<HTMLMediaElement>): void {
  // An element that starts again is already the remembered one; without the comparison it would
  // pause itself.
  if (playing !== currentTarget) playing?.pause();
  playing = currentTarget;
}

/**
 * A paused element stays remembered but isn't reported.
 */
export const whatPlays = () => (playing?.paused ? undefined : playing);
