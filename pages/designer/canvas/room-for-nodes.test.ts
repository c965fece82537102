/*
 * Adds steps with very long values to a flow until there is no room, in each way that the table of
 * ways lists, and checks that the file left behind can still be opened. A last test does the same
 * for the clipboard, where many steps share one script.
 */
import { afterEach, expect, test } from "vitest";
import { NoRoomError } from "#/pages/client/no-room-error";
import { addNode } from "#/pages/designer/core/add-node/add-node";
import { toClipboardText } from "#/pages/designer/core/clipboard/copied-nodes";
import { copySelectedNodes } from "#/pages/designer/core/clipboard/copy-nodes";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { duplicateNodes } from "#/pages/designer/core/edits/duplicate-nodes";
import { openTestDesigners } from "#/pages/designer/core/test-designer";
import { checkLength } from "#/pages/flow/model/yaml/yaml-text";
import { copyToClipboard, pasteFromClipboard } from "./clipboard";

let close: (() => unknown)[] = [];
// Last opened, first closed: the designer goes before the project that it works on.
afterEach(async () => {
  for (const end of close.toReversed()) await end();
  close = [];
});

/** Texts with lines have the most signs for what they say. */
const value = Array.from({ length: 40_000 }, (_, line) => `a\nb\n\n ${line}`);
const block = "/app/workspace/tasks/brew/task.zv.yaml";
const place = { x: 0, y: 0 };

/**
 * Each way brings the long value along once more: from the step's own input, from the block's
 * definition, or by way of the clipboard's text.
 */
const ways: Record<string, (designer: DesignerStore) => unknown> = {
  duplicated: (designer) => duplicateNodes(designer, ["a"]),
  "added with what their block begins with": (designer) =>
    addNode(designer, { type: "block", data: block }, place),
  pasted: (designer) => {
    designer.select([designer.nodes.peek("a")!]);
    const text = toClipboardText(copySelectedNodes(designer)!);
    return pasteFromClipboard(designer, { html: "", text }, place, () => Promise.resolve(true));
  },
};

test.each(Object.entries(ways))(
  "steps that are %s never make a flow too long to be opened",
  async (_, add) => {
    const { project, open } = await openTestDesigners({
      "tasks/brew/task.zv.yaml": JSON.stringify({ inputs_def: [{ handle: "in", value }] }),
      "flows/main/flow.zv.yaml": JSON.stringify({
        nodes: [{ node_id: "a", task: "self::brew", inputs_from: [{ handle: "in", value }] }],
      }),
    });
    const designer = open();
    close.push(project.close, () => designer.dispose());
    const adding = async () => {
      // Nine rounds are more than the flow can take, so one of them has to be refused.
      for (let count = 0; count < 9; count++) await add(designer);
    };
    await expect(adding()).rejects.toThrow(NoRoomError);
    // More than the first step: at least one round went through before the refusal, so the limit
    // was met by growing.
    expect(designer.nodes.$.peek().size).toBeGreaterThan(1);
    // Has no expectation of its own; the loop runs the check to its end, and a text that is too
    // long fails the test by throwing.
    for (const _step of checkLength(project.files.read(designer.flow.manifestPath)!));
  },
);

test("steps that share a long script aren't copied with it a hundred times", async () => {
  // All hundred steps name the same file of 60,000 letters; a copy for each would come to
  // 6,000,000.
  const task = { executor: { name: "python", options: { entry: "a.py" } } };
  const nodes = Array.from({ length: 100 }, (_, index) => ({ node_id: `step${index}`, task }));
  const { project, open } = await openTestDesigners({
    "flows/main/a.py": "x = 1\n".repeat(10_000),
    "flows/main/flow.zv.yaml": JSON.stringify({ nodes }),
  });
  const designer = open();
  close.push(project.close, () => designer.dispose());
  designer.select([...designer.nodes.values()]);
  // Copying is refused as a whole, with an error that says why.
  await expect(copyToClipboard(designer)).rejects.toThrow("too long");
});
