import { render } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { I18nProvider } from "#/pages/kit/use-translate";
import { createPageI18n } from "#/texts/page-texts";
import { ExampleEditor } from "./example-editor";

test("of thousands of files and places in an agent from elsewhere, those in sight are drawn", async () => {
  const i18n = await createPageI18n("en");
  const names = Array.from({ length: 2000 }, (_, index) => `${index}`);
  const attachments = names.map((name) => ({ name }));
  const { getAllByRole } = render(
    <I18nProvider i18n={i18n}>
      <ExampleEditor
        example={{ type: "list", key: "", title: "", attachments }}
        slotKeys={names}
        onChange={vi.fn()}
      />
    </I18nProvider>,
  );
  expect(getAllByRole("textbox").length).toBeLessThan(600);
});
