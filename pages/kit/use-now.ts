import { useEffect, useState } from "react";
import { every } from "#/base/every";

/** The time, as new as `everyMs`. Without it what tells how long ago something was would say the same the next day. */
export function useNow(everyMs: number): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => every(everyMs, () => setNow(Date.now())), [everyMs]);
  return now;
}
