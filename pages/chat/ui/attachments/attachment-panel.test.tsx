/*
 * Guards the panel against drawing a card for every file when a great many arrive together.
 */
import { expect, test, vi } from "vitest";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { AttachmentPanel } from "./attachment-panel";

test("of thousands of files that are pasted at once, those in sight are drawn", async () => {
  const file = new File(["tea"], "notes.txt");
  // The uploads share one file but have ids of their own, since the id is each card's key. All
  // 2000 would show the same name, so counting that name counts the cards.
  const uploads = Array.from({ length: 2000 }, (_, id) => ({
    id: String(id),
    file,
    state: { kind: "waiting" } as const,
  }));
  const choices = { onChooseFiles: vi.fn(), onChooseCloudFiles: vi.fn(), onMountDisk: undefined };
  const { getAllByText } = renderInEnglish(
    <AttachmentPanel uploads={uploads} references={[]} onRemove={vi.fn()} {...choices} />,
  );
  expect(getAllByText("notes.txt").length).toBeLessThan(300);
});
