import { act, render } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { I18nProvider } from "#/pages/kit/use-translate";
import { SessionCheck } from "#/pages/session/session-check";
import { createPageI18n } from "#/texts/page-texts";
import { SessionNotice } from "./session-notice";

test("whoever has signed in again in another tab isn't asked to do so in this one", async () => {
  const restore = replaceDeployment({ endpoints: { PROD: { apiURL: "" } }, profilePath: "/profile" });
  const fetched = vi.fn().mockResolvedValueOnce(new Response(null, { status: 401 }));
  vi.stubGlobal("fetch", fetched.mockResolvedValue(Response.json({ uid: "ann" })));
  const check = new SessionCheck("ann");
  const { findByRole, queryByRole, unmount } = render(
    <I18nProvider i18n={await createPageI18n("en")}>
      <SessionNotice sessionCheck={check} signIn={async () => {}} />
    </I18nProvider>,
  );
  await act(() => check.check());
  await findByRole("button", { name: "Sign in" });
  await act(async () => void dispatchEvent(new Event("focus")));
  await vi.waitFor(() => expect(queryByRole("status")).toBeNull());
  unmount();
  check.dispose();
  restore();
  vi.unstubAllGlobals();
});
