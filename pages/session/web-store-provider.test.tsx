/*
 * Draws two providers for one user id under StrictMode, draws them again with a changed profile,
 * then takes all away. Both views must have seen a single store throughout, and it must be
 * disposed once.
 */
import { act, render } from "@testing-library/react";
import { StrictMode } from "react";
import { expect, test, vi } from "vitest";
import { guestUser } from "#/pages/client/user-profile";
import { I18nProvider } from "#/pages/kit/use-translate";
import { createPageI18n } from "#/texts/page-texts";
import { UserProfileContext } from "./use-user-profile";
import { useWebStore, WebStoreProvider } from "./web-store-provider";

test("one store a user, however often the views are drawn, and none once they are gone", async () => {
  const i18n = await createPageI18n("en");
  const seen = new Set<ReturnType<typeof useWebStore>>();
  function View() {
    seen.add(useWebStore());
    return null;
  }
  // Each call makes a new user object with the same uid, so the providers release and acquire
  // again on the second drawing. The store has to outlast that.
  const page = (nickname: string) => (
    <StrictMode>
      <I18nProvider i18n={i18n}>
        <UserProfileContext value={{ ...guestUser, nickname }}>
          <WebStoreProvider>
            <View />
          </WebStoreProvider>
          <WebStoreProvider>
            <View />
          </WebStoreProvider>
        </UserProfileContext>
      </I18nProvider>
    </StrictMode>
  );
  const { rerender, unmount } = render(page("Guest"));
  rerender(page("Somebody"));
  expect(seen.size).toBe(1);
  const dispose = vi.spyOn([...seen][0]!, "dispose");
  unmount();
  // Lets a timer run before the check, since disposal need not happen within the unmount itself.
  await act(() => new Promise((resolve) => setTimeout(resolve)));
  expect(dispose).toHaveBeenCalledOnce();
});
