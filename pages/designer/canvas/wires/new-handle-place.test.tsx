/*
 * Checks which elements of a small page take a dropped wire and which don't. The page is built
 * once, shared by all cases and removed after the last. The node map is empty, so the ids in the
 * markup serve as canvas ids.
 */
import { afterAll, expect, test } from "vitest";
import { ReactiveMap } from "#/base/reactive-map";
import { wireFrom } from "./loose-wire";
import { newHandlePlace } from "./new-handle-place";

/**
 * A row without a grip, such as "titles" or "nested", has no handle of its own to anchor to.
 */
const row = (name: string, inside = "") =>
  `<div class="zv-designer-handle-row" data-level="0" id="${name}">${inside}</div>`;
const grip = (mark: string) => `<button data-handle="${mark}"></button>`;
/**
 * The add icon tells that a section has room; the section "full" has a header without it.
 */
const head = `<header><i class="i-codicon:add"></i></header>`;

document.body.innerHTML = `
  <div data-id="m:a"><section data-section="outputs" id="own">${head}</section></div>
  <div data-id="m:b">
    <section data-section="inputs" id="inputs">
      ${head}${row("titles")}${row("text", grip("h:text"))}
      <div class="zv-designer-handle-row" data-level="1" id="nested"></div>
      ${row("group", grip("g:More"))}
    </section>
    <section data-section="outputs" id="outputs">${head}</section>
    <section data-section="subflowSlots" id="slots">${head}
      <div data-slot-node-id="s1" id="filled"><b class="zv-slot-slotflow"></b></div>
      <div data-slot-node-id="s2" id="empty"></div>
    </section>
  </div>
  <div data-id="m:c"><section data-section="inputs" id="full"><header></header></section></div>
  <div data-id="o:output"><section data-section="subflowOutput" id="end">${head}</section></div>`;
afterAll(() => document.body.replaceChildren());

const fromOutput = wireFrom("m:a", "h:result", "source");
const fromInput = wireFrom("m:a", "h:input", "target");

// After the wire come the element under the pointer, the expected place, the anchor and the id of
// the zone. For "text" the zone is "nested", because that row of level 1 shows what is inside the
// value of "text".
test.each([
  ["a section", fromOutput, "inputs", { nodeId: "b" }, undefined, "inputs"],
  ["the titles above the rows", fromOutput, "titles", { nodeId: "b" }, undefined, "inputs"],
  ["a row", fromOutput, "text", { nodeId: "b" }, { handle: "text" }, "nested"],
  ["what is inside a value", fromOutput, "nested", { nodeId: "b" }, { handle: "text" }, "nested"],
  ["a group", fromOutput, "group", { nodeId: "b" }, { group: "More" }, "group"],
  ["a slot with a flow", fromOutput, "filled", { nodeId: "b" }, undefined, "filled"],
  ["an end of the flow", fromOutput, "end", { end: "output" }, undefined, "end"],
  ["outputs, from an input", fromInput, "outputs", { nodeId: "b" }, undefined, "outputs"],
])("a wire makes a handle in %s", (_case, wire, id, place, anchor, zone) => {
  const found = newHandlePlace({ nodes: new ReactiveMap() }, wire, document.getElementById(id), 10);
  expect(found?.to).toMatchObject({ place, ...(anchor && { anchor }) });
  // Compared on its own, since toMatchObject would let an anchor pass where none is expected.
  expect(found?.to.anchor).toEqual(anchor);
  expect(found?.zone.id).toBe(zone);
});

// No element has the id "nowhere", so that case passes null as the element below.
test.each([
  ["its own node", fromInput, "own"],
  ["a section of the same side", fromOutput, "outputs"],
  ["a section that takes no more", fromOutput, "full"],
  ["an empty slot", fromOutput, "empty"],
  ["nothing", fromOutput, "nowhere"],
])("a wire makes no handle in %s", (_case, wire, id) => {
  expect(newHandlePlace({ nodes: new ReactiveMap() }, wire, document.getElementById(id), 10)).toBeUndefined();
});
