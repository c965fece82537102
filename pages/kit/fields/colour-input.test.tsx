import { act, fireEvent, render, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { createPageI18n } from "#/texts/page-texts";
import { I18nProvider } from "../use-translate";
import { ColourInput } from "./colour-input";

const i18n = await createPageI18n("en");

test.each([undefined, "red"])("from %s, the hue alone leads to a colour", async (value) => {
  const onChange = vi.fn();
  render(
    <I18nProvider i18n={i18n}>
      <ColourInput value={value} onChange={onChange} />
    </I18nProvider>,
  );
  await act(async () => fireEvent.click(screen.getByRole("button")));
  fireEvent.keyDown(screen.getByRole("slider", { name: "Hue" }), { keyCode: 39 });
  expect(onChange).toHaveBeenCalledWith(expect.stringMatching(/^#[\dA-F]{6}$/));
});
