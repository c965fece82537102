import { fireEvent, render, screen } from "@testing-library/react";
import { useState } from "react";
import { expect, test } from "vitest";
import { I18nProvider } from "#/pages/kit/use-translate";
import { createPageI18n } from "#/texts/page-texts";
import { NumberEntry } from "./number-entry";

const i18n = await createPageI18n("en");

function Cups({ type }: { readonly type: string }) {
  const [value, setValue] = useState(3);
  return <NumberEntry value={value} schema={{ type }} disabled={false} onChange={setValue} />;
}

test.each([
  ["integer", ["1", "1.", "1.5"], "3"],
  ["number", ["1", "1e", "1e4", "1e40", "1e400"], "3"],
  ["integer", ["1", "1.", "1", "12"], "12"],
])("a field for a %s in which somebody types %j holds %s in the end", (type, texts, value) => {
  render(
    <I18nProvider i18n={i18n}>
      <Cups type={type} />
    </I18nProvider>,
  );
  const field = screen.getByRole<HTMLInputElement>("textbox");
  fireEvent.focus(field);
  for (const text of texts) fireEvent.change(field, { target: { value: text } });
  fireEvent.blur(field);
  expect(field.value).toBe(value);
});
