/*
 * Pins the amount formatters to exact texts at the edges of rounding and units, with
 * locale-dependent expectations built at run time so that they hold in any system language.
 */
import { expect, test } from "vitest";
import {
  compactCreditAmount,
  formatCreditAmount,
  formatCredits,
  formatInviteBalance,
  formatPercent,
} from "./credit-formats";

// 950 is 0.95k, which rounding to tenths lifts to 1k; 150000000 is 0.15 of a billion, enough for
// that unit, and becomes 0.2B.
test.each([
  ["0", "$0.00"],
  ["99.5", "$99.50"],
  ["100", "$0.1k"],
  ["950", "$1k"],
  ["1234.5", "$1.2k"],
  ["150000000", "$0.2B"],
  ["-5", "-$5.00"],
  ["-1500", "-$1.5k"],
  ["soon", "--"],
])("%s dollars are shown as %s", (amount, shown) => {
  expect(compactCreditAmount(amount)).toBe(shown);
});

// The unit is chosen before rounding: 99.996 is still below 0.1k, so it ends as $100.
test.each([
  [0.004, "$0"],
  [12.5, "$12.5"],
  [99.996, "$100"],
  [100, "$0.1k"],
  [99_950, "$100k"],
  [3e12, "$3T"],
  [-1500, "-$1.5k"],
  [NaN, "--"],
])("among other figures, %s dollars are shown as %s", (amount, shown) => {
  expect(formatCreditAmount(amount)).toBe(shown);
});

test("each place has its own digits, in the way of the system's language", () => {
  const local = (amount: number) => `$${amount.toLocaleString(undefined, { maximumFractionDigits: 4 })}`;
  expect(["5", "12.345", "1234.5", "-5", "soon"].map(formatCredits)).toEqual([
    local(5),
    local(12.35),
    local(1235),
    `-${local(5)}`,
    "--",
  ]);
  const invited = ["0", "1.23456", "12.3456", "1234.5"].map(formatInviteBalance);
  expect(invited).toEqual([0, 1.2346, 12.35, 1234.5].map(local));
  expect([0, 0.04, 4.56, 9.96, 45.6, 100].map(formatPercent)).toEqual([
    "0%",
    "0%",
    "4.6%",
    "10%",
    "46%",
    "100%",
  ]);
});
