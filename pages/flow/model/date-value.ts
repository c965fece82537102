import type { JsonSchema } from "./handle-definition";

export const dateFormats = ["date", "time", "date-time"] as const;
export type DateFormat = (typeof dateFormats)[number];

export function isDateFormat(format: unknown): format is DateFormat {
  return dateFormats.some((known) => known === format);
}

export function dateFormatOf(schema: JsonSchema): DateFormat {
  return isDateFormat(schema.format) ? schema.format : "date-time";
}

/** Writes a moment as its user's clock shows it, a time with its distance from UTC: "2027-01-31T08:00:00+08:00". */
export function formatDateValue(date: Date, format: DateFormat = "date-time"): string {
  const day = `${pad(date.getFullYear(), 4)}-${pad(date.getMonth() + 1)}-${pad(date.getDate())}`;
  if (format === "date") return day;
  const minutes = -date.getTimezoneOffset();
  const offset = `${minutes < 0 ? "-" : "+"}${pad(Math.abs(minutes) / 60)}:${pad(Math.abs(minutes) % 60)}`;
  const time = `${pad(date.getHours())}:${pad(date.getMinutes())}:${pad(date.getSeconds())}${offset}`;
  return format === "time" ? time : `${day}T${time}`;
}

/** Reads what `formatDateValue` writes, and other usual forms; what can't be read is now. */
export function parseDateValue(value: unknown): Date {
  const text = typeof value === "string" ? value : "";
  // A day alone would be read as midnight in London, and a time alone not at all.
  const whole = /^\d{4}-\d\d-\d\d$/.test(text)
    ? `${text}T00:00`
    : /^\d\d:\d\d/.test(text)
      ? `${formatDateValue(new Date(), "date")}T${text}`
      : text;
  const date = new Date(whole);
  return Number.isNaN(date.getTime()) ? new Date() : date;
}

function pad(value: number, length = 2): string {
  return String(Math.floor(value)).padStart(length, "0");
}
