import { render } from "@testing-library/react";
import { expect, test } from "vitest";
import { I18nProvider } from "#/pages/kit/use-translate";
import { createPageI18n } from "#/texts/page-texts";
import { DataTable } from "./data-table";

test("a wide table begins with some columns and the last one", async () => {
  const i18n = await createPageI18n("en");
  const columns = Array.from({ length: 400 }, (_, index) => `Column ${index}`);
  const row = columns.map(() => "a");
  const { container } = render(<DataTable columns={columns} rows={Array(50).fill(row)} rowCount={50} />, {
    wrapper: ({ children }) => <I18nProvider i18n={i18n}>{children}</I18nProvider>,
  });
  const heads = [...container.querySelectorAll("th")];
  expect(heads.at(-1)!.textContent).toBe("Column 399");
  expect(heads.length).toBeLessThan(100);
  expect(container.querySelectorAll("td").length).toBeLessThan(3000);
});
