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

/** "Jan 13, 2027, 9:30 AM"; what is no time stays as it is. */
export function formatRedemptionTime(value: string | number): string {
  const date = new Date(value);
  if (Number.isNaN(date.getTime())) return String(value);
  return date.toLocaleString(undefined, { dateStyle: "medium", timeStyle: "short" });
}
