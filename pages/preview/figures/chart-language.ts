/** The names of days and months on a chart's axes. */
export function chartLocale(language: string): object {
  const names = (dates: readonly Date[], options: Intl.DateTimeFormatOptions) => {
    // The dates below are midnights in UTC, so they must be named in UTC too: west of Greenwich, 1
    // January 2023 would else be called a Saturday.
    const namer = new Intl.DateTimeFormat(language, { ...options, timeZone: "UTC" });
    return dates.map((date) => namer.format(date));
  };
  const days = Array.from({ length: 7 }, (_, day) => new Date(Date.UTC(2023, 0, 1 + day))); // a Sunday first
  const months = Array.from({ length: 12 }, (_, month) => new Date(Date.UTC(2023, month)));
  const format = {
    days: names(days, { weekday: "long" }),
    shortDays: names(days, { weekday: "short" }),
    months: names(months, { month: "long" }),
    shortMonths: names(months, { month: "short" }),
  };
  // The names are found by the key that `locale` gives, so both must be the same language.
  return { locale: language, locales: { [language]: { dictionary: {}, format } } };
}
