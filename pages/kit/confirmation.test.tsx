/*
 * Renders only the `ThemeProvider`, which is enough for a question to appear, and drives
 * `confirmAction` with keys and clicks. The `vi.fn` shows whether the work has begun after each
 * answer.
 */
import { act, fireEvent, render, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { ThemeService } from "#/pages/client/theme-service";
import { createPageI18n } from "#/texts/page-texts";
import { confirmAction } from "./confirmation";
import { ThemeProvider } from "./theme/theme-provider";

const i18n = await createPageI18n("en");
const theme = new ThemeService({ prefersColorScheme$: cell("light") });

/** Tells whether the page may take the key. */
const press = (kind: "keyDown" | "keyUp", repeat = false) =>
  fireEvent[kind](document.activeElement!, { key: "Enter", code: "Enter", repeat });

test("a question names its object, a held key can't answer it, and only a yes lets the work begin", async () => {
  render(<ThemeProvider theme={theme} i18n={i18n} />);
  // Enter goes down before anything is asked, so it is still held when the dialog opens.
  press("keyDown");
  const work = vi.fn();
  const question = { title: "Delete secret", object: "Weather key", action: "Delete", danger: true };
  await act(async () => void confirmAction(question, work));
  const dialog = await screen.findByRole("alertdialog", {
    name: "Delete secret",
    description: "Weather key",
  });
  // `fireEvent` returns false when the default was prevented: until the held key is released, its
  // presses count for nothing.
  expect([press("keyDown"), press("keyDown", true), press("keyUp")]).toEqual([false, false, false]);
  // After that release a new press gets through, but its repeat still doesn't, so holding Enter
  // can't answer twice.
  expect([press("keyDown"), press("keyDown", true), press("keyUp")]).toEqual([true, false, true]);

  await act(async () => fireEvent.click(screen.getByText("Cancel")));
  expect([work.mock.calls.length, dialog.isConnected]).toEqual([0, false]);
  await act(async () => void confirmAction(question, work));
  await act(async () => fireEvent.click(screen.getByText("Delete")));
  expect(work).toHaveBeenCalledOnce();
});
