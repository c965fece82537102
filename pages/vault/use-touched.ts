import { type FocusEvent, useState } from "react";

interface Touched {
  readonly touch: (entry: string) => void;
  /** For `onBlur`. */
  readonly leave: (entry: string) => (event: FocusEvent) => void;
  /** The fault, if its entry is to be judged already. */
  readonly faultOf: (entry: string, fault: string | undefined) => string | undefined;
}

/** Remembers which entries of a form the user has changed or passed: the others aren't wrong yet. */
export function useTouched(): Touched {
  const [touched, setTouched] = useState<ReadonlySet<string>>(new Set());
  const touch = (entry: string) => setTouched((former) => new Set(former).add(entry));
  return {
    touch,
    // Whoever presses a button may come back.
    leave: (entry) => (event) => {
      if (event.relatedTarget?.matches("input, textarea")) touch(entry);
    },
    faultOf: (entry, fault) => (touched.has(entry) ? fault : undefined),
  };
}
