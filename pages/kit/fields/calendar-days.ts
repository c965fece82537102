const msPerDay = 24 * 60 * 60 * 1000;

/** A day as "2027-01-31", without time or zone. From the year 10000 on it begins with a plus and two more digits. */
export type Day = string;

const toDay = (ms: number): Day => new Date(ms).toISOString().split("T")[0]!;

/** The day that a moment belongs to, for the user. */
export function dayOf(date: Date): Day {
  return toDay(Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()));
}

export function today(): Day {
  return dayOf(new Date());
}

export function addDays(day: Day, count: number): Day {
  return toDay(Date.parse(day) + count * msPerDay);
}

/** The same day of another month, or its last one where it has fewer. */
export function addMonths(day: Day, count: number): Day {
  const [year, month, date] = day.split("-").map(Number) as [number, number, number];
  const lastDate = new Date(Date.UTC(year, month + count, 0)).getUTCDate();
  return toDay(Date.UTC(year, month - 1 + count, Math.min(date, lastDate)));
}

/** The weeks that a month touches, from the given weekday on, where 0 is Sunday. */
export function weeksOfMonth(day: Day, firstWeekday: number): Day[][] {
  const first = `${day.slice(0, -3)}-01`;
  const lead = (new Date(first).getUTCDay() - firstWeekday + 7) % 7;
  // Six weeks hold every month, so that nothing jumps from one to the next.
  return Array.from({ length: 6 }, (_, week) =>
    Array.from({ length: 7 }, (__, index) => addDays(first, week * 7 + index - lead)),
  );
}
