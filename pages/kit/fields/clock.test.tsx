/*
 * Holds the time in a small component, as `Clock` keeps none itself, and reads it from an
 * `output`, whose role is "status". Each case plays keys from the hours column on and compares the
 * resulting time.
 */
import { fireEvent, render, screen } from "@testing-library/react";
import { useState } from "react";
import { expect, test } from "vitest";
import { cell } from "#/base/cell";
import { ThemeService } from "#/pages/client/theme-service";
import { createPageI18n } from "#/texts/page-texts";
import { ThemeProvider } from "../theme/theme-provider";
import { Clock } from "./clock";

const i18n = await createPageI18n("en");
const theme = new ThemeService({ prefersColorScheme$: cell("light") });

function Appointment() {
  const [time, setTime] = useState<Date>();
  return (
    <>
      <output>{time?.toTimeString().slice(0, 8)}</output>
      <Clock value={time} onChange={setTime} onDone={() => {}} />
    </>
  );
}

// In the third case 25 is no hour, so 5 begins anew; then 73 is no minute, so 3 does, and 5 makes
// it 35.
test.each([
  [["8"], "08:00:00"],
  [["1", "2", "ArrowRight", "0", "5"], "12:05:00"],
  [["2", "5", "ArrowRight", "7", "3", "5"], "05:35:00"],
  [["ArrowUp", "ArrowRight", "ArrowRight", "ArrowDown", "ArrowLeft", "ArrowDown"], "23:01:01"],
])("the keys %j choose %s", (keys, time) => {
  render(
    <ThemeProvider theme={theme} i18n={i18n}>
      <Appointment />
    </ThemeProvider>,
  );
  screen.getByRole("listbox", { name: "Hours" }).focus();
  // The focused element is looked up for each key, since the side arrows move the focus to another
  // column.
  for (const key of keys) fireEvent.keyDown(document.activeElement!, { key });
  expect(screen.getByRole("status").textContent).toBe(time);
});
