import { act, fireEvent, render, screen } from "@testing-library/react";
import { useState } from "react";
import { createMemoryRouter, Outlet, RouterProvider } from "react-router";
import { expect, test } from "vitest";
import { createPageI18n } from "#/texts/page-texts";
import { Confirmations } from "./confirmation";
import { DraftGuard } from "./draft-guard";
import { useLeaveDraft } from "./use-leave-draft";
import { I18nProvider } from "./use-translate";

const i18n = await createPageI18n("en");

function Writing() {
  const [text, setText] = useState("");
  useLeaveDraft(text !== "", text, () => setText(""));
  return <input value={text} onChange={({ currentTarget }) => setText(currentTarget.value)} />;
}

test("the way back takes nothing along that was written, unless the user agrees", async () => {
  const layout = (
    <>
      <DraftGuard />
      <Outlet />
    </>
  );
  const children = [
    { path: "/", element: "home" },
    { path: "/write", element: <Writing /> },
  ];
  const router = createMemoryRouter([{ element: layout, children }], { initialEntries: ["/", "/write"] });
  render(
    <I18nProvider i18n={i18n}>
      <RouterProvider router={router} />
      <Confirmations />
    </I18nProvider>,
  );
  const goBack = () => act(() => router.navigate(-1));
  const answer = (name: string) => act(async () => fireEvent.click(screen.getByRole("button", { name })));
  fireEvent.change(screen.getByRole("textbox"), { target: { value: "Dear diary" } });
  await goBack();
  await goBack();
  await answer("Cancel");
  expect(screen.getByRole<HTMLInputElement>("textbox").value).toBe("Dear diary");
  await goBack();
  await answer("Discard");
  await screen.findByText("home");
  router.dispose();
});
