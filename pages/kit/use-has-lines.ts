import { useState } from "react";

/**
 * Whether a text has had several lines since its field shows it. A field of one line would drop the breaks at the first
 * edit; and one of several stays while the user takes them away.
 */
export function useHasLines(text = ""): boolean {
  const [hadLines, setHadLines] = useState(false);
  const hasLines = hadLines || text.includes("\n");
  if (hasLines !== hadLines) setHadLines(hasLines);
  return hasLines;
}
