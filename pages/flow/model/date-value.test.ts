/*
 * Checks that picker values keep their meaning across time zones and days. The tests set
 * `process.env.TZ` and, where the day matters, a faked clock, pass text through `formatDateValue`
 * or `editDateValue`, and compare what is written back.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { dateFormats, editDateValue, formatDateValue } from "./date-value";

const zone = process.env.TZ;
beforeEach(() => void vi.useFakeTimers({ toFake: ["Date"] }));
afterEach(() => {
  // Assigning undefined to an environment variable would store the text "undefined", so a zone
  // that was unset is deleted.
  if (zone === undefined) delete process.env.TZ;
  else process.env.TZ = zone;
});

/** In winter, in summer, and at noon of the day on which Los Angeles has no time from 2 to 3. */
const days = ["2027-01-05T20:00Z", "2027-07-05T19:00Z", "2027-03-14T19:00Z"];

/** What a picker writes after a change of what it shows. */
function edited(value: string, format: string, change: (date: Date) => void = () => {}): string | undefined {
  let written: string | undefined;
  const { value: date, onChange } = editDateValue(value, { format }, (text) => (written = text));
  change(date!);
  onChange(date!);
  return written;
}

test.each(dateFormats)("a %s reads as it was written, wherever and whenever one lives", (format) => {
  for (const TZ of ["Asia/Kolkata", "America/Los_Angeles", "UTC"]) {
    process.env.TZ = TZ;
    // Written once, then read on each day: in Los Angeles the text ends in -08:00 even when the
    // clock is at -07:00 in July, so the distance must come from the text.
    const text = formatDateValue(new Date(2027, 0, 5, 23, 4, 9), format);
    expect(text).toMatch(
      { date: /^2027-01-05$/, time: /^23:04:09[+-]/, "date-time": /^2027-01-05T23:04:09[+-]\d\d:\d\d$/ }[
        format
      ],
    );
    for (const day of days) {
      vi.setSystemTime(day);
      expect(edited(text, format)).toBe(text);
    }
  }
});

test.each([
  ["08:00:00-08:00", "09:00:00-08:00"],
  ["02:30:00-08:00", "03:30:00-08:00"],
  ["23:15:00+05:30", "00:15:00+05:30"],
  ["08:00Z", "09:00:00Z"],
])("an hour after the time %s it is %s, on any day", (time, later) => {
  process.env.TZ = "America/Los_Angeles";
  for (const day of days) {
    vi.setSystemTime(day);
    // At 23:15 `setHours(24)` rolls into the next day, and only 00:15 is written.
    expect(edited(time, "time", (date) => date.setHours(date.getHours() + 1))).toBe(later);
  }
});

test.each(["+275760-09-13T00:00Z", "-000300-01-01T00:00Z"])(
  "%s, which no picker can write, isn't shown",
  (value) => {
    // Years beyond 9999 or below 0 give undefined, and the present doesn't step in because the
    // value isn't empty.
    expect(editDateValue(value, {}, () => {}).value).toBeUndefined();
  },
);

test("the present replaces a time together with its distance from UTC", () => {
  process.env.TZ = "America/Los_Angeles";
  vi.setSystemTime("2027-07-05T19:00Z");
  const write = vi.fn();
  editDateValue("08:00:00+09:00", { format: "time" }, write).onNow();
  expect(write).toHaveBeenCalledWith("12:00:00-07:00");
});
