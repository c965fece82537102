/*
 * Opens dialogs in four ways on one page and checks where the keyboard is while they are open and
 * after they close. The page is rendered once, so its state carries over from one way to the next.
 */
import { act, fireEvent, render, screen } from "@testing-library/react";
import { useState } from "react";
import { expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { ThemeService } from "#/pages/client/theme-service";
import { createPageI18n } from "#/texts/page-texts";
import { Dialog } from "./dialog";
import { Menu, MenuContent, MenuItem, MenuTrigger } from "./menu";
import { ThemeProvider } from "./theme/theme-provider";
import { dialogOpeners } from "./way-back";

const i18n = await createPageI18n("en");
const theme = new ThemeService({ prefersColorScheme$: cell("light") });

/** What begins the list isn't there any more once the list has begun. */
function Page() {
  // Never goes back to false, so the way that presses "Make" has to come last: "Begin" is gone
  // after it.
  const [hasBegun, setBegun] = useState(false);
  // 0 means closed. The number is also the dialog's key, so "Next" replaces the dialog with a new
  // one instead of updating it.
  const [step, setStep] = useState(0);
  const open = () => setStep(1);
  return (
    <>
      <Menu>
        <MenuTrigger>Menu</MenuTrigger>
        <MenuContent>
          <MenuItem onClick={open}>Item</MenuItem>
        </MenuContent>
      </Menu>
      <main>
        {hasBegun ? (
          <button onClick={open}>Add</button>
        ) : (
          <p>
            <button onClick={open}>Begin</button>
          </p>
        )}
      </main>
      {step > 0 && (
        <Dialog key={step} title="Dialog" onClose={() => setStep(0)}>
          <button onClick={() => setStep(2)}>Next</button>
          <button onClick={() => setBegun(true)}>Make</button>
        </Dialog>
      )}
    </>
  );
}

test("a dialog holds the keyboard, and gives it back to its opener or to what is left around that", async () => {
  render(
    <ThemeProvider theme={theme} i18n={i18n}>
      <Page />
    </ThemeProvider>,
  );
  const ways = [
    [["Menu", "Item"], "Menu"],
    [["Begin"], "Begin"],
    [["Begin", "Next"], "Begin"],
    [["Begin", "Next", "Make"], "Add"],
  ] as const;
  for (const [pressed, expected] of ways) {
    for (const name of pressed) {
      const button = screen.getByText(name);
      // A simulated click doesn't move the focus as a real one does.
      button.focus();
      await act(async () => fireEvent.click(button));
    }
    // The first button pressed counts: the menu's trigger rather than its item, and "Begin" even
    // after "Next" has swapped the dialog or "Make" has removed the button.
    expect(dialogOpeners().map(({ textContent }) => textContent)).toEqual([pressed[0]]);
    await act(async () => (document.activeElement as HTMLElement).blur()); // as when it is switched off
    // The dialog takes the focus back in an animation frame, hence the waiting.
    await vi.waitFor(() => expect(document.activeElement).toBe(screen.getByRole("dialog")));
    await act(async () => fireEvent.click(screen.getByRole("button", { name: "Close" })));
    expect(document.activeElement?.textContent, pressed.join()).toBe(expected);
    expect(dialogOpeners()).toEqual([]);
  }
});
