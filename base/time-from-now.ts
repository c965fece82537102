const units: readonly (readonly [unit: Intl.RelativeTimeFormatUnit, ms: number])[] = [
  ["year", 365 * 86_400_000],
  ["month", 30 * 86_400_000],
  ["week", 7 * 86_400_000],
  ["day", 86_400_000],
  ["hour", 3_600_000],
  ["minute", 60_000],
];

/** How long ago something was, in the largest unit that fits: "3 days ago", "昨天". */
export function formatTimeFromNow(time: number, language: string, now = Date.now()): string {
  const format = new Intl.RelativeTimeFormat(language, { numeric: "auto" });
  const passed = now - time;
  const [unit, ms] = units.find(([, length]) => passed >= length) ?? ["second", Infinity];
  return format.format(-Math.floor(passed / ms), unit);
}
