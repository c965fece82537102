import { render } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { I18nProvider } from "#/pages/kit/use-translate";
import { createPageI18n } from "#/texts/page-texts";
import { AttachmentPanel } from "./attachment-panel";

test("of thousands of files that are pasted at once, those in sight are drawn", async () => {
  const i18n = await createPageI18n("en");
  const file = new File(["tea"], "notes.txt");
  const uploads = Array.from({ length: 2000 }, (_, id) => ({
    id: String(id),
    file,
    state: { kind: "waiting" } as const,
  }));
  const choices = { onChooseFiles: vi.fn(), onChooseCloudFiles: vi.fn(), onMountDisk: undefined };
  const { getAllByText } = render(
    <I18nProvider i18n={i18n}>
      <AttachmentPanel uploads={uploads} references={[]} onRemove={vi.fn()} {...choices} />
    </I18nProvider>,
  );
  expect(getAllByText("notes.txt").length).toBeLessThan(300);
});
