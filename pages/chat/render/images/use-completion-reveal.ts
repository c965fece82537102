import { useEffect, useState } from "react";

/** For how long the bar is seen full before the images take its place. */
const revealMs = 520;

/** Tells that images have just come whose progress was on the screen. */
export function useCompletionReveal(isPending: boolean, hasImages: boolean): boolean {
  const [wasPending, setWasPending] = useState(isPending);
  const [isRevealing, setRevealing] = useState(false);
  if (wasPending !== isPending) {
    setWasPending(isPending);
    setRevealing(!isPending && hasImages);
  }
  useEffect(() => {
    if (!isRevealing) return undefined;
    const timer = setTimeout(() => setRevealing(false), revealMs);
    return () => clearTimeout(timer);
  }, [isRevealing]);
  return isRevealing && hasImages;
}
