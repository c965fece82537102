/*
 * Clicks an ActionButton whose promises the test settles by hand, to see what it shows while an
 * action is pending, after it fails and after it succeeds.
 */
import { act, fireEvent, render, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { ThemeService } from "#/pages/client/theme-service";
import { createPageI18n } from "#/texts/page-texts";
import { ActionButton } from "./action-button";
import { ThemeProvider } from "./theme/theme-provider";

const i18n = await createPageI18n("en");
const theme = new ThemeService({ prefersColorScheme$: cell("light") });

test("an action runs once at a time, and is said to be done only when it is", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  // Each started action leaves its resolve and reject here, so the length also tells how many runs
  // began.
  const runs: { readonly resolve: () => void; readonly reject: (error: Error) => void }[] = [];
  const save = () => new Promise<void>((resolve, reject) => runs.push({ resolve, reject }));
  render(
    <ThemeProvider theme={theme} i18n={i18n}>
      <ActionButton action={save} done="Saved">
        Save
      </ActionButton>
    </ThemeProvider>,
  );
  const button = screen.getByRole("button");
  fireEvent.click(button);
  // This click comes while the first promise is pending and must not start a second run.
  fireEvent.click(button);
  expect([runs.length, screen.queryByText("Saved")]).toEqual([1, null]);
  await act(async () => runs[0]!.reject(new Error("The disk is full")));
  screen.getByText("The disk is full");
  expect(screen.queryByText("Saved")).toBeNull();

  // Works only if the failure has released the button: otherwise runs[1] would not exist. Success
  // must also clear the earlier error.
  fireEvent.click(button);
  await act(async () => runs[1]!.resolve());
  screen.getByText("Saved");
  expect(screen.queryByText("The disk is full")).toBeNull();
});
