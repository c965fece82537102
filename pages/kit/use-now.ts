import { useEffect, useState } from "react";

/** The time, as new as `everyMs`. Without it what tells how long ago something was would say the same the next day. */
export function useNow(everyMs: number): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), everyMs);
    return () => clearInterval(timer);
  }, [everyMs]);
  return now;
}
