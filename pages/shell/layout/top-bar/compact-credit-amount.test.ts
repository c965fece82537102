/*
 * Pins where the units begin, at a tenth of each: 99.5 keeps its cents, while 100 is already
 * "$0.1k". It also covers rounding, as 950 is 0.95k and becomes "$1k".
 */
import { expect, test } from "vitest";
import { compactCreditAmount } from "./compact-credit-amount";

test.each([
  ["0", "$0.00"],
  ["99.5", "$99.50"],
  ["100", "$0.1k"],
  ["950", "$1k"],
  ["1234.5", "$1.2k"],
  ["150000000", "$0.2B"],
  ["-5", "$-5.00"],
  ["soon", "--"],
])("%s dollars are shown as %s", (amount, shown) => {
  expect(compactCreditAmount(amount)).toBe(shown);
});
