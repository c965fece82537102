/** "Jan 13" */
export const formatShortDate = (time: number): string =>
  new Date(time).toLocaleDateString(undefined, { month: "short", day: "numeric" });

const farMs = 300 * 24 * 3600 * 1000;

/** "Jan 13", and "Jan 13, 2028" of a day so far away that it would be taken for the next one of this name. */
export const formatExpiryDate = (time: number): string =>
  time - Date.now() < farMs
    ? formatShortDate(time)
    : new Date(time).toLocaleDateString(undefined, { dateStyle: "medium" });

/** "Jan 13, 09:30 AM" */
export const formatChargeTime = (time: number): string =>
  new Date(time).toLocaleString(undefined, {
    month: "short",
    day: "numeric",
    hour: "2-digit",
    minute: "2-digit",
  });

/** "Jan 13, 2027, 9:30 AM"; what is no time stays as it is. */
export function formatRedemptionTime(value: string | number = "--"): string {
  const date = new Date(value);
  if (Number.isNaN(date.getTime())) return String(value);
  return date.toLocaleString(undefined, { dateStyle: "medium", timeStyle: "short" });
}
