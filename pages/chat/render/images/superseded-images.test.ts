/*
 * Feeds replies to a TestConversation and compares its outline, the list of what is shown, with
 * what is expected. The table covers single replies: merged galleries, and failures, excuses and
 * promises that go or stay depending on what follows them. The last test covers several replies,
 * where a retry counts towards the question it repeats.
 */
import { expect, test } from "vitest";
import type { ChatPart, ChatPartOf } from "#/pages/client/records/part";
import { call, complete, TestConversation, text } from "../test-conversation";

const address = (name: string) => `https://files.example/${name}.png`;
const attachment: ChatPart = { kind: "attachment", content: { url: address("a") } };
/**
 * Counts as an excuse because it has both a word of failure, "unable", and one about access,
 * "image URL". Either alone wouldn't do.
 */
const apology = text("I was unable to use the image URL, let me try another way.");
/**
 * It has "fail" words and "connection" in it, but at 20 times 50 characters it is longer than the
 * 500 that an excuse may have.
 */
const explanation = text("A connection may fail, and then one has to retry. ".repeat(20));
const promise = text("The IMAGE is still generating.");

/** A call that makes an image, with the result that it has delivered, if any. */
function image(name?: string, fields: Partial<ChatPartOf<"tool-call">> = {}): ChatPart {
  // Without a name the call has no output, and so no image. The given fields are spread last and
  // can replace any of these.
  return call("connector_execute_action", {
    id: name ?? "image",
    input: { actionId: "merix-api.openai_image_async_submit" },
    output: name && { taskId: name, images: [{ url: address(name) }] },
    ...fields,
  });
}
const failed = image(undefined, { status: "error", errorText: "no access" });
/**
 * Here the call has no error of its own; the failure stands only in its output.
 */
const failedTask = image(undefined, { output: { status: "failed" } });
/**
 * The task is named in the input, and the address equals that of image(taskId), so the outline
 * would reveal an image shown twice.
 */
const wait = (taskId: string) =>
  call("image_generation_wait", {
    id: `wait ${taskId}`,
    input: { taskId },
    output: { images: [{ url: address(taskId) }] },
  });

// In the first case the text ends the run of neighbours, so "c" keeps its own card. In the second,
// the wait for "a" is dropped although it comes before the call that made the image, and of the
// two waits for "b" only the first shows it.
test.each<{ name: string; parts: ChatPart[]; shown: string[] }>([
  {
    name: "neighbouring results of one action are one gallery, one alone is a card",
    parts: [image("a"), image("b"), text("and"), image("c")],
    shown: [
      `images ${address("a")} ${address("b")}`,
      "and",
      "image-action connector_execute_action complete",
    ],
  },
  {
    name: "a result that another call has waited for is shown once",
    parts: [wait("a"), image("a"), text("and"), wait("b"), wait("b")],
    shown: ["image-action connector_execute_action complete", "and", `images ${address("b")}`],
  },
  {
    name: "what has failed, and the excuse for it, go when an image comes after all",
    parts: [failed, apology, attachment],
    shown: [`file ${address("a")}`],
  },
  {
    name: "an excuse before a file that is no image is an answer",
    parts: [failed, apology, { kind: "attachment", content: { url: "report.pdf" } }],
    shown: [apology.text, "file report.pdf"],
  },
  {
    name: "an answer stays, though it has words of an excuse",
    parts: [failed, explanation, attachment],
    shown: [explanation.text, `file ${address("a")}`],
  },
  {
    name: "without an image they stay",
    parts: [failed, apology],
    shown: ["image-action connector_execute_action error no access", apology.text],
  },
  {
    name: "a failure of any tool is forgotten once there is something to look at",
    parts: [
      call("jina_request", { status: "error" }),
      { kind: "preview", previews: { page: { type: "html", data: "" } } },
    ],
    shown: ["preview page"],
  },
  {
    name: "a promise goes when its task has failed",
    parts: [failedTask, promise],
    shown: ["image-action connector_execute_action complete"],
  },
  {
    name: "a failed attempt goes when another one is promised to be on its way",
    parts: [failed, promise],
    shown: [promise.text],
  },
  {
    name: "words in different lines promise nothing",
    parts: [failedTask, text("image\ngenerating")],
    shown: ["image-action connector_execute_action complete", "image\ngenerating"],
  },
])("$name", ({ parts, shown }) => {
  const conversation = new TestConversation();
  conversation.reply("reply", parts);
  expect(conversation.outline).toEqual(shown);
});

test("an attempt goes when a later reply to the same question has another outcome", () => {
  const conversation = new TestConversation();
  conversation.ask("question");
  conversation.reply("reply", [failed, complete]);
  // These fields tie the new message to the first question, so that a reply to it can make good
  // the attempt above.
  conversation.ask("again", [text("Again")], {
    retryKind: "image-generation",
    retryOfUserMessageId: "question",
  });
  // Asking again is not enough to hide the failure; only a reply with an outcome does that.
  expect(conversation.outline).toContain("image-action connector_execute_action error no access");
  conversation.reply("second reply", [image("a")], "again");
  expect(conversation.outline).toEqual(["> ?", "> Again", "image-action connector_execute_action complete"]);

  conversation.ask("another");
  conversation.reply("third reply", [failed], "another");
  // This is a question of its own, without retry fields, so its image leaves the failure of the
  // one before in place.
  conversation.ask("last");
  conversation.reply("last reply", [image("b")], "last");
  expect(conversation.outline).toContain("image-action connector_execute_action error no access");
});
