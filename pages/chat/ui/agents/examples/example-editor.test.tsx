/*
 * Guards the editor against drawing every row of a very long list, both for attachments and for
 * slot values.
 */
import { expect, test, vi } from "vitest";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { ExampleEditor } from "./example-editor";

test("of thousands of files and places in an agent from elsewhere, those in sight are drawn", async () => {
  // The same 2000 names serve as attachments and as slot keys, so both long lists are tested in
  // one go. Two fields per attachment and one per slot would come to 6000 if all were drawn.
  const names = Array.from({ length: 2000 }, (_, index) => `${index}`);
  const attachments = names.map((name) => ({ name }));
  const { getAllByRole } = renderInEnglish(
    <ExampleEditor
      example={{ type: "list", key: "", title: "", attachments }}
      slotKeys={names}
      onChange={vi.fn()}
    />,
  );
  expect(getAllByRole("textbox").length).toBeLessThan(600);
});
