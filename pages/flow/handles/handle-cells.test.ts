/*
 * Runs handle cells over two manifests parsed from YAML and compares the text these give back, so
 * that comments and untouched entries count as well as the data. In the first test the cells cover
 * a node's links besides the definitions, and the edits land in the flow alone. In the second
 * there are only the definitions, and the edits land there.
 */
import { expect, test } from "vitest";
import { createManifest } from "../model/manifest/manifest";
import { HandleCells } from "./handle-cells";
import { testHandle } from "./test-handle";

const block = `inputs_def:
  - group: First
  # about a
  - handle: a
    json_schema: {}
    value: block
  - handle: b
`;
const flow = `nodes:
  - node_id: node
    task: self::block
    inputs_from:
      - handle: a # mine
        from_node: []
        value: [1, {c: 2}]
`;

function open() {
  const definition = createManifest("task", "/block", block, true);
  const manifest = createManifest("flow", "/flow", flow, true);
  const defs$ = definition.$$.inputs_def;
  const inputsFrom$ = manifest.nodes.peek("node")!.$$.inputs_from;
  return { definition, manifest, defs$, inputsFrom$ };
}

test("what a node chooses for an input is written beside its links, and leaves the rest of the file alone", async () => {
  const { definition, manifest, defs$, inputsFrom$ } = open();
  using handle = testHandle({ role: "user", source: new HandleCells({ defs$, inputsFrom$ }).of("a") });
  // The schema {} names no list, so the handle chooses that type itself, and the pause lets this
  // happen before contents$ is read.
  await Promise.resolve();
  const list = handle.row.widget.contents$.peek();
  if (list?.kind !== "array") throw new Error("No list");
  list.addItem(1);
  list.children()[2]!.chooseKind("string");
  list.children()[2]!.value$!.set("new");
  // The text added at index 2 moves to 1, and the path of its schema override has to move with it.
  list.removeItem(0);
  expect([definition.takeText(), manifest.takeText()]).toEqual([
    undefined,
    `nodes:
  - node_id: node
    task: self::block
    inputs_from:
      - handle: a # mine
        from_node: []
        value:
          - c: 2
          - new
        schema_overrides:
          - schema:
              type: array
          - schema:
              type: string
            path: 1
`,
  ]);
});

test("each part of a definition is written alone, and a handle that has gone stays away", () => {
  const { definition, defs$ } = open();
  const { schema$, value$, nullable$, description$ } = new HandleCells({ defs$ }).of("a");
  expect([value$.peek(), nullable$.peek()]).toEqual(["block", false]);
  schema$.set({ type: "string" });
  // Setting undefined takes the value line out of the text.
  value$.set(undefined);
  nullable$.set(true);
  expect(definition.takeText()).toBe(`inputs_def:
  - group: First
  # about a
  - handle: a
    json_schema:
      type: string
    nullable: true
  - handle: b
`);
  // Drops the heading and a, so the cells made for a have no entry left to write to.
  defs$.set(defs$.peek()!.slice(2));
  description$.set("late");
  expect(defs$.peek()).toEqual([{ handle: "b" }]);
});
