/*
 * Pins down how prefixed canvas ids split back into kind, slot and plain id, and how a half-drawn
 * connection is completed with such ids. Ids without a known prefix must come back unchanged.
 */
import { expect, test } from "vitest";
import { completeConnectionWithNode } from "./canvas-connection";
import {
  fromCanvasHandleId,
  fromCanvasNodeId,
  getCanvasHandleSlotNodeId,
  getCanvasNodeKind,
} from "./canvas-ids";

test.each([
  ["m:task#1", "manifest_node", "task#1"],
  ["i:c:a", "input_node", "c:a"],
  ["x:abc", undefined, "x:abc"],
  ["m", undefined, "m"],
])("the canvas id %j stands for a node of kind %s", (id, kind, nodeId) => {
  expect([getCanvasNodeKind(id), fromCanvasNodeId(id)]).toEqual([kind, nodeId]);
});

// An empty slot id is still a slot, so "s::a" gives "" and not undefined. After "h:" the rest is
// the handle, even if it begins with "s:".
test.each([
  ["h:s:a:b", undefined, "s:a:b"],
  ["s:slot#1:in:a", "slot#1", "in:a"],
  ["s::a", "", "a"],
  ["s:abc", undefined, "s:abc"],
  ["abc", undefined, "abc"],
])("the canvas id %j stands for a handle of the slot %s", (id, slotNodeId, handle) => {
  expect([getCanvasHandleSlotNodeId(id), fromCanvasHandleId(id)]).toEqual([slotNodeId, handle]);
});

test("a connection gets the end that it lacks", () => {
  const source = { source: "i:input", sourceHandle: "h:a" };
  const target = { target: "m:task#1", targetHandle: "s:slot#1:b" };
  // The half that exists is kept as it is, slot handle included.
  expect(completeConnectionWithNode(source, "new#1", "in")).toEqual({
    ...source,
    target: "m:new#1",
    targetHandle: "h:in",
  });
  expect(completeConnectionWithNode(target, "new#1", "out")).toEqual({
    ...target,
    source: "m:new#1",
    sourceHandle: "h:out",
  });
});
