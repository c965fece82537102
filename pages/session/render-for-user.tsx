import { act, cleanup, fireEvent, render, type RenderResult, screen } from "@testing-library/react";
import type { ReactNode } from "react";
import { MemoryRouter } from "react-router";
import type { Disposable } from "#/base/lifetime";
import { appTheme } from "#/pages/client/theme-service";
import { guestUser } from "#/pages/client/user-profile";
import { ThemeProvider } from "#/pages/kit/theme/theme-provider";
import { toasts$ } from "#/pages/kit/toast";
import { createPageI18n } from "#/texts/page-texts";
import { UserProfileContext } from "./use-user-profile";
import { WebStore } from "./web-store";
import { WebStoreProvider } from "./web-store-provider";
import { webStores } from "./web-stores";

const user = { ...guestUser, uid: "ann", nickname: "Ann" };

/**
 * Shows a view as a signed-in user sees it. `stores` stand in for the user's own, each under the name that it is made
 * with: so a test needs no service. Its file says `afterEach(leaveUser)`.
 */
export async function renderForUser(
  view: ReactNode,
  stores: Readonly<Record<string, Disposable>> = {},
): Promise<RenderResult> {
  toasts$.set([]); // others may have left some
  const i18n = await createPageI18n("en");
  const webStore = webStores.acquire(user.uid, () => new WebStore(user, i18n.lang$));
  for (const [name, store] of Object.entries(stores)) webStore.store(name, () => store);
  return render(
    <MemoryRouter>
      <ThemeProvider theme={appTheme} i18n={i18n}>
        <UserProfileContext value={user}>
          <WebStoreProvider>{view}</WebStoreProvider>
        </UserProfileContext>
      </ThemeProvider>
    </MemoryRouter>,
  );
}

/** Presses what bears this name as soon as it is there, and waits for what the page does at once. */
export async function press(name: string | RegExp, role = "button"): Promise<void> {
  const control = await screen.findByRole(role, { name });
  await act(async () => fireEvent.click(control));
}

/** Takes the view out of the page, and ends the user's stores. */
export function leaveUser(): void {
  cleanup();
  webStores.disposeAll();
}
