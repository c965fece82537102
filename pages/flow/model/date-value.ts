import { textOf } from "#/base/read-fields";
import type { JsonSchema } from "./handle-definition";

export const dateFormats = ["date", "time", "date-time"] as const;
export type DateFormat = (typeof dateFormats)[number];

/** A time alone. Without a distance from UTC it is the time of whoever reads it. */
const timeAlone = /^(\d\d:\d\d(?::\d\d)?)(?:\.\d+)?(Z|[+-]\d\d:?\d\d)?$/i;

/** No clock in the world was changed on it. */
const dayWithEveryTime = "2001-01-01";

/** Later ones have no form that people write. A calendar that shows the last that there are has no next month. */
const lastYear = 9999;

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
  const time = `${clockTime(date)}${distanceFromUTC(date)}`;
  return format === "time" ? time : `${day}T${time}`;
}

/**
 * Reads what `formatDateValue` writes, and other usual forms. A time alone keeps its own hours, wherever it was written, and
 * gets the given day.
 */
export function parseDateValue(
  value: unknown,
  dayOfTimes = formatDateValue(new Date(), "date"),
): Date | undefined {
  const text = textOf(value) ?? "";
  const [, time] = timeAlone.exec(text) ?? [];
  // A day alone would be read as midnight in London.
  const whole = time ? `${dayOfTimes}T${time}` : /^\d{4}-\d\d-\d\d$/.test(text) ? `${text}T00:00` : text;
  const date = new Date(whole);
  const year = date.getFullYear();
  return year >= 0 && year <= lastYear ? date : undefined;
}

/**
 * Lets a picker edit a value. A time alone shows its own hours, and keeps its distance from UTC. Where there is none yet it
 * begins with the present; what can't be read isn't shown as if it were that.
 */
export function editDateValue(value: unknown, schema: JsonSchema, write: (value: string) => void) {
  const format = dateFormatOf(schema);
  const present = value ? undefined : new Date();
  const onNow = () => write(formatDateValue(new Date(), format));
  if (format === "time") {
    const [, , distance = distanceFromUTC(new Date())] = timeAlone.exec(textOf(value) ?? "") ?? [];
    return {
      value: parseDateValue(value, dayWithEveryTime) ?? present,
      showDate: false,
      showTime: true,
      onChange: (date: Date) => write(clockTime(date) + distance),
      onNow,
    };
  }
  return {
    value: parseDateValue(value) ?? present,
    showDate: true,
    showTime: format === "date-time",
    onChange: (date: Date) => write(formatDateValue(date, format)),
    onNow,
  };
}

function clockTime(date: Date): string {
  return [date.getHours(), date.getMinutes(), date.getSeconds()].map((part) => pad(part)).join(":");
}

function distanceFromUTC(date: Date): string {
  const minutes = -date.getTimezoneOffset();
  return `${minutes < 0 ? "-" : "+"}${pad(Math.abs(minutes) / 60)}:${pad(Math.abs(minutes) % 60)}`;
}

function pad(value: number, length = 2): string {
  return String(Math.floor(value)).padStart(length, "0");
}
