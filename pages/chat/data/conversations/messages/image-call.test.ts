/*
 * Checks how image tool calls are read, from the raw result up to what the user is shown. The
 * tables go through the places where images may stand, the ids of submit and result actions, the
 * status of a single task, the items of a batch and the failures that are shown as still running.
 * Most cases build a call from a shared base and spread their own fields over it, so a row lists
 * only what matters to it.
 */
import { expect, test } from "vitest";
import { extractImagePreviews } from "./generated-images";
import { imageActionStatus } from "./image-action-status";
import { getConnectorImageActionId } from "./image-actions";
import { type ImageActionCall, type ImageBatchCall, imageCallOf } from "./image-call";
import { shouldShowImageToolCallAsRunning } from "./image-failure";

const url = "https://pictures.example/cat.png";
const dataUrl = "data:image/png;base64,AA==";

// Rows with several candidates fix the order and the filter: the result's own address wins over
// its `images`, a width of 0 and a height given as text are left out, and a relative or ftp
// address is skipped. A bare array isn't a result and yields nothing.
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
  expect(extractImagePreviews(value)).toEqual(images);
});

test("of pictures without end come as many as anybody asks for, and some of each task", () => {
  const images = Array.from({ length: 2000 }, () => ({ url }));
  expect(extractImagePreviews({ items: [{ images }] })).toHaveLength(1000);
  const call = {
    toolName: "image_generation_submit_batch",
    input: { actionId: submit },
    output: { items: [{ output: { images } }, { output: { images } }] },
  };
  // The first task uses up all 1000 places, which leaves a room of 0. The second still gets
  // Math.max(0, 1) = 1 image, hence 1001.
  expect(imageCallOf(call)?.images).toHaveLength(1001);
});

/**
 * The test above uses this constant inside its callback, which runs once the module is evaluated.
 * A table passed to test.each is built at once, so it can use the constant only below this line.
 */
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
  // The row is spread last, so a row with its own toolName replaces the connector call.
  expect(getConnectorImageActionId({ toolName: "connector_execute_action", ...call })).toBe(actionId);
});

/**
 * Names the result action on purpose: the tests below expect the submit action from it.
 */
const action = { toolName: "connector_execute_action", input: { actionId: result } };

// Images win over any shown status. A pending task outlasts a shown error only while there is no
// error text, and never an abort. Two rows differ just in where the failure stands: in the
// metadata of a poll it leaves a running call running, in the output it makes it failed.
test.each([
  { shownAs: "error", output: { output: { url } }, status: "success" },
  { shownAs: "running", output: {}, status: "running" },
  { shownAs: "complete", output: {}, status: "success" },
  { shownAs: "error", output: { status: "running" }, status: "running" },
  { shownAs: "error", output: { status: "running" }, errorText: "broken", status: "failed" },
  { shownAs: "aborted", output: { status: "running" }, status: "failed" },
  {
    shownAs: "running",
    metadata: { type: "connector_execute_poll", status: "failed" },
    status: "running",
  },
  { shownAs: "running", output: { status: "failed" }, status: "failed" },
  { shownAs: "complete", metadata: { type: "connector_execute_submitted" }, status: "created" },
])(
  "a call shown as $shownAs with $output $metadata is $status",
  ({ shownAs, errorText, status, ...call }) => {
    const image = imageCallOf({ ...action, ...call }) as ImageActionCall;
    expect(image.actionId).toBe(submit);
    expect(imageActionStatus(image, { status: shownAs, errorText })).toBe(status);
  },
);

test.each([
  { output: { taskId: "t1" }, taskId: "t1" },
  { metadata: { imageGeneration: { taskId: "t2" } }, taskId: "t2" },
  { output: {}, taskId: undefined },
])("the task of $output $metadata is $taskId", ({ taskId, ...call }) => {
  expect(imageCallOf({ ...action, ...call })?.taskId).toBe(taskId);
});

test("a batch shows what was asked for, and in its place what has become of it", () => {
  const batch = {
    toolName: "image_generation_submit_batch",
    input: {
      actionId: result,
      items: [{ title: "one" }, { title: "two" }, { actionId: "mail.send" }],
    },
  };
  // The third item names an action that makes no images, so it is left out although it was asked
  // for.
  expect((imageCallOf(batch) as ImageBatchCall).items).toMatchObject([
    { key: "0", title: "one", result: { status: "running" } },
    { key: "1", title: "two", result: { status: "running" } },
  ]);

  const second = { index: 1, output: { url, taskId: "t" } };
  // Index 1 replaces the second task that was asked for. Index 7 lies beyond the three asked for,
  // so that item is added at the end and keeps 7 as its key.
  const answered = { ...batch, output: { items: [second, { index: 7, status: "failed", error: "no" }] } };
  expect((imageCallOf(answered) as ImageBatchCall).items).toMatchObject([
    { key: "0", result: { status: "running" } },
    { key: "1:t", result: { status: "success", imagePreviews: [{ url }] } },
    { key: "7", result: { status: "failed" }, errorText: "no" },
  ]);
  // Task 0 is still running, so the call as a whole offers no images yet, though item 1 has one.
  // Once task 0 has failed, as below, the image comes through.
  expect(imageCallOf(answered)?.images).toEqual([]);
  const finished = { ...answered, output: { items: [{ index: 0, status: "failed" }, second] } };
  expect(imageCallOf(finished)).toMatchObject({ images: [{ url }], actionId: submit });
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
  // The message is complete in every row, so the outcome depends on the error text, the output and
  // whether the conversation still runs.
  const flags = { isConversationRunning: running, isMessageComplete: true };
  expect(shouldShowImageToolCallAsRunning(imageCallOf({ ...action, output }), errorText, flags)).toBe(shown);
});
