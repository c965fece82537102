/*
 * Checks the arithmetic on day strings: months of unequal length, the step into five-digit years,
 * the grid of weeks and the local day.
 */
import { expect, test } from "vitest";
import { addMonths, dayOf, weeksOfMonth } from "./calendar-days";

test.each([
  ["2027-01-31", 1, "2027-02-28"],
  ["2028-01-31", 1, "2028-02-29"],
  ["2027-01-15", -1, "2026-12-15"],
  ["2027-11-30", 12, "2028-11-30"],
  ["2028-02-29", -12, "2027-02-28"],
  ["9999-12-31", 2, "+010000-02-29"],
  ["+010000-02-29", -2, "9999-12-29"],
])("%s and %i months is %s", (day, count, expected) => {
  expect(addMonths(day, count)).toBe(expected);
});

test("a month is whole and begins with the weekday that the language begins with", () => {
  // With Monday first, the Sunday has a lead of (0 - 1 + 7) % 7 = 6 days, so the grid begins on
  // July 26.
  const weeks = weeksOfMonth("2027-08-17", 1); // the first of August 2027 is a Sunday
  expect(weeks[0]).toEqual(
    ["26", "27", "28", "29", "30", "31"].map((date) => `2027-07-${date}`).concat("2027-08-01"),
  );
  expect(weeks.flat()).toContain("2027-08-31");
  expect(weeksOfMonth("2027-08-17", 0)[0]![0]).toBe("2027-08-01");
});

test("today is the user's day, not the one in Greenwich", () => {
  // Months count from 0, so 4 is May.
  const lateEvening = new Date(2027, 4, 9, 23, 59);
  expect(dayOf(lateEvening)).toBe("2027-05-09");
});
