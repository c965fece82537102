/*
 * Checks which addresses collectEditableImages finds in the attachments, texts and tool results of
 * a reply. Each row gives the parts, which toLiveMessage makes live first, and the addresses
 * expected, in order.
 */
import { expect, test } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import type { ChatPart } from "#/pages/client/records/part";
import { toLiveMessage } from "../../data/conversations/messages/chat-message";
import { collectEditableImages } from "./reply-pictures";

const url = "https://a.test/cat.png";
/**
 * Only the first two of the four marks count: the third is no image, and the last is on a foreign
 * host. The blank before the first closing bracket must not become part of the address. Without
 * `done` the text counts only if the reply has ended.
 */
const marked = {
  kind: "text",
  text: `Here: [image: ${url} ] [file-preview:${url}?2] [file-preview:a.pdf] [image:https://stranger.test/a.png]`,
} as const;

test.each<[string, ChatPart | ChatPart[], string[]]>([
  ["files", { kind: "attachment", content: [{ url }, { url: "https://a.test/cat.html" }] }, [url]],
  ["marks in a text", { ...marked, done: true }, [url, `${url}?2`]],
  ["marks in a text that still grows", marked, []],
  [
    "marks in the text of an ended reply",
    [marked, { kind: "complete", reason: "normal" }],
    [url, `${url}?2`],
  ],
  [
    "results of tools",
    {
      kind: "tool-call",
      id: "call",
      toolName: "connector_execute_action",
      status: "complete",
      input: { actionId: "merix-api.openai_image_edit_async_submit" },
      output: { image: { url } },
    },
    [url],
  ],
])("a reply brings pictures as %s", (_, part, expected) => {
  // Has to come before the parts are read, so that the pictures of the test lie on the
  // deployment's own storage domain.
  const restore = replaceDeployment({ endpoints: { PROD: { cloudStoragePublicDomain: "https://a.test" } } });
  const { parts$ } = toLiveMessage({ id: "1", role: "assistant", userMessageId: "0", parts: [part].flat() });
  expect(collectEditableImages(parts$.peek()).map((picture) => picture.url)).toEqual(expected);
  restore();
});
