import { expect, test } from "vitest";
import { dateFormats, formatDateValue, parseDateValue } from "./date-value";

test.each(dateFormats)("a %s reads as it was written, wherever one lives", (format) => {
  const zone = process.env.TZ;
  try {
    for (const TZ of ["Asia/Kolkata", "America/Los_Angeles", "UTC"]) {
      process.env.TZ = TZ;
      const text = formatDateValue(new Date(2027, 0, 5, 23, 4, 9), format);
      expect(text).toMatch(
        { date: /^2027-01-05$/, time: /^23:04:09[+-]/, "date-time": /^2027-01-05T23:04:09[+-]\d\d:\d\d$/ }[
          format
        ],
      );
      expect(formatDateValue(parseDateValue(text), format)).toBe(text);
    }
  } finally {
    if (zone === undefined) delete process.env.TZ;
    else process.env.TZ = zone;
  }
});
