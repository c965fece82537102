/*
 * Checks which items of an image batch are shown, and which failure is told when none are.
 */
import { expect, test } from "vitest";
import type { ImageTaskStatus } from "../../data/conversations/messages/image-task";
import { selectBatchDisplayItems } from "./batch-display";

/**
 * Only a successful item has a picture; the error text sits on the item, not on its result.
 */
const item = (status: ImageTaskStatus, errorText?: string) => ({
  key: `${status} ${errorText}`,
  actionId: "merix-api.openai_image_async_submit",
  result: { status, imagePreviews: status === "success" ? [{ url: "https://a.test/a.png", alt: "" }] : [] },
  ...(errorText && { errorText }),
});
const [done, running, failed] = [item("success"), item("running"), item("failed", "No words, please")];
const unreachable = item("failed", "400 Bad Request");

// Columns: name, items, error of the whole call, items shown, failure told. In the fourth row the
// unreachable item comes first, yet the later text wins, as it tells people more.
test.each([
  ["images beside those on their way", [done, running, failed], undefined, [done, running], undefined],
  ["nothing of a failure while others may come", [running, failed], undefined, [running], undefined],
  ["the failure of the whole call at once", [running], "400 Bad Request", [], "400 Bad Request"],
  ["the failure that says most", [unreachable, failed], undefined, [], "No words, please"],
  ["any other failure", [unreachable], undefined, [], "400 Bad Request"],
])("shows %s", (_, items, errorText, shown, failure) => {
  expect(selectBatchDisplayItems(items, errorText)).toEqual({
    items: shown,
    ...(failure && { errorText: failure }),
  });
});
