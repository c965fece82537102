/** "Jan 13" */
export const formatShortDate = (time: number): string =>
  new Date(time).toLocaleDateString(undefined, { month: "short", day: "numeric" });

/** "Jan 13, 09:30 AM" */
export const formatChargeTime = (time: number): string =>
  new Date(time).toLocaleString(undefined, {
    month: "short",
    day: "numeric",
    hour: "2-digit",
    minute: "2-digit",
  });
