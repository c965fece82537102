/*
 * Checks how the calls and outputs of image tools are turned into what the conversation shows:
 * which pictures are found, which action a call belongs to, how its task stands and whether a
 * failure is shown at all. The tests are pure calls on literal records, without a backend or
 * shared state that changes, so their order doesn't matter. The tables of single calls spread each
 * row over a common base call, so a row names just the fields that matter to it. The batch test
 * instead builds one call up step by step, from the bare request to its finished output.
 */
import { expect, test } from "vitest";
import {
  getDeliveredConnectorImages,
  interpretConnectorImageToolCall,
  shouldShowImageToolCallAsRunning,
} from "./connector-images";
import { extractImagePreviews } from "./generated-images";
import { getConnectorImageActionId } from "./image-actions";
import { getImageBatchItems } from "./image-batch";

const url = "https://pictures.example/cat.png";
const dataUrl = "data:image/png;base64,AA==";

// A usable address is kept and the rest of its entry is trimmed: the width of 0 and the height
// "20" are dropped, while 20 and 10 stay. Relative and ftp addresses are passed over, and a bare
// list at the top gives nothing. In the first row the outer url wins over the images beside it.
test.each([
  { value: { url, images: [{ url: dataUrl }], revisedPrompt: "a cat" }, images: [{ url, alt: "a cat" }] },
  {
    value: { image: { url: dataUrl, file_name: "cat.png", width: 0, height: 20 } },
    images: [{ url: dataUrl, alt: "cat.png", height: 20 }],
  },
  { value: { images: [{ url }, { url: "/relative.png" }, "text"] }, images: [{ url, alt: "" }] },
  {
    value: { items: [{ prompt: "cats", images: [{ url, width: 10, height: "20" }] }] },
    images: [{ url, alt: "cats", width: 10 }],
  },
  {
    value: { data: [{ url: "ftp://pictures.example/a.png" }, { url, revised_prompt: "b" }] },
    images: [{ url, alt: "b" }],
  },
  { value: [{ url }], images: [] },
  { value: "text", images: [] },
])("finds the images of $value", ({ value, images }) => {
  // toEqual ignores keys that are undefined, so a dropped width may be either missing or
  // undefined.
  expect(extractImagePreviews(value)).toEqual(images);
});

const submit = "merix-api.openai_image_async_submit";
const result = "merix-api.openai_image_async_result";

test.each([
  { call: { input: { actionId: "merix-api.fal_aura_sr_result" } }, actionId: "merix-api.fal_aura_sr_submit" },
  {
    call: {
      input: { actionId: "mail.send" },
      metadata: { imageGeneration: { connector: { actionId: result } } },
    },
    actionId: submit,
  },
  { call: { input: { actionId: "mail.send" } }, actionId: undefined },
  { call: { toolName: "image_generation_wait", input: { actionId: submit } }, actionId: undefined },
])("an image action is known by its submit action: $call", ({ call, actionId }) => {
  // The row is spread last, so that the fourth one can replace the tool's name and show that an
  // image action under another tool doesn't count.
  expect(getConnectorImageActionId({ toolName: "connector_execute_action", ...call })).toBe(actionId);
});

const action = { toolName: "connector_execute_action", toolCallId: "call", input: { actionId: result } };

// Pictures decide first, so the first row is a success although the call failed. An error leaves a
// pending task running unless there is a runtimeError; an abort ends it either way. The failed
// poll stays running because only its own status says "failed", not the imageGeneration or output.
test.each([
  { displayStatus: "error", output: { output: { url } }, status: "success" },
  { displayStatus: "running", output: {}, status: "running" },
  { displayStatus: "complete", output: {}, status: "success" },
  { displayStatus: "error", output: { status: "running" }, status: "running" },
  { displayStatus: "error", output: { status: "running" }, runtimeError: "broken", status: "failed" },
  { displayStatus: "aborted", output: { status: "running" }, status: "failed" },
  {
    displayStatus: "running",
    metadata: { type: "connector_execute_poll", status: "failed" },
    status: "running",
  },
  { displayStatus: "running", output: { status: "failed" }, status: "failed" },
  { displayStatus: "complete", metadata: { type: "connector_execute_submitted" }, status: "created" },
])("a call shown as $displayStatus with $output $metadata is $status", ({ status, ...call }) => {
  expect(interpretConnectorImageToolCall({ ...action, ...call })).toMatchObject({
    actionId: submit,
    result: { status },
  });
});

// The task's id comes from the output, then from the metadata. With neither, the call's own id and
// the submit action make the key, so such a call shares its progress with no other task.
test.each([
  { output: { taskId: "t1" }, progressKey: "connector-image:t1" },
  { metadata: { imageGeneration: { taskId: "t2" } }, progressKey: "connector-image:t2" },
  { output: {}, progressKey: `connector-image:call:${submit}` },
])("the progress of $output $metadata is kept under $progressKey", ({ progressKey, ...call }) => {
  const shown = interpretConnectorImageToolCall({ ...action, displayStatus: "running", ...call });
  expect(shown?.progressKey).toBe(progressKey);
});

test("a batch shows what was asked for, and in its place what has become of it", () => {
  const batch = {
    toolName: "image_generation_submit_batch",
    input: {
      actionId: result,
      items: [{ title: "one", input: { prompt: "a cat" } }, { title: "two" }, { actionId: "mail.send" }],
    },
  };
  // toMatchObject also compares the length of a list, so this proves that the mail.send item is
  // left out.
  expect(getImageBatchItems(batch)).toMatchObject([
    { key: "0", title: "one", result: { status: "running", resultOutput: { prompt: "a cat" } } },
    { key: "1", title: "two", result: { status: "running" } },
  ]);

  const second = { index: 1, output: { url, taskId: "t" } };
  // Index 7 was never asked for, yet its result is shown after the others.
  const answered = { ...batch, output: { items: [second, { index: 7, status: "failed", error: "no" }] } };
  expect(getImageBatchItems(answered)).toMatchObject([
    { key: "0", result: { status: "running" } },
    { key: "1:t", result: { status: "success", imagePreviews: [{ url }] } },
    { key: "7", result: { status: "failed" }, errorText: "no" },
  ]);
  // Item 0 is still running, so the picture that item 1 already has is held back.
  expect(getDeliveredConnectorImages(answered)).toBeUndefined();
  // A failed item counts as ended, so the batch now delivers the one picture it has.
  const finished = { ...answered, output: { items: [{ index: 0, status: "failed" }, second] } };
  expect(getDeliveredConnectorImages(finished)).toMatchObject({ imagePreviews: [{ url }], mergeKey: submit });
});

const unreachable = "Error: file id is not publicly accessible";

test.each([
  { name: "another attempt may come", errorText: unreachable, running: true, shown: true },
  { name: "nothing more comes", errorText: unreachable, running: false, shown: false },
  {
    name: "the task goes on",
    errorText: unreachable,
    output: { status: "running" },
    running: false,
    shown: true,
  },
  { name: "the images have come", errorText: unreachable, output: { url }, running: false, shown: true },
  { name: "an unknown failure", errorText: "Out of memory", running: true, shown: false },
])("a failed image call, $name: shown as running $shown", ({ errorText, output, running, shown }) => {
  // With the message complete, an unfinished message can't be the reason for a true result, and
  // each row rests on its own cause.
  const flags = { isConversationRunning: running, isMessageComplete: true };
  expect(shouldShowImageToolCallAsRunning({ ...action, output }, errorText, flags)).toBe(shown);
});
