/*
 * Checks that malformed definitions of inputs still get drawn with their settings, and that huge
 * schemas don't slow a list down. The first test builds a definition for each widget kind with
 * setting rows, lets spoiltCopies turn it into variants, reads these through inputDef and renders
 * one section per kind, then searches the log and the page for traces of failure. The second
 * renders a list of a hundred items whose schema has 40,000 parts and measures the work. Both
 * replace the deployment while they run and dispose of their sections after unmounting.
 */
import { afterEach, expect, onTestFinished, test, vi } from "vitest";
import { countWork } from "#/base/count-work";
import { spoiltCopies } from "#/base/spoilt-copies";
import { replaceDeployment } from "#/pages/client/deployment";
import { schemaOfKind } from "#/pages/designer/handles/showcase/kind-schemas";
import { pretendSection } from "#/pages/designer/handles/showcase/pretend-section";
import { inputDef } from "#/pages/flow/model/manifest/handle-formats";
import { factsOf, type WidgetKind, widgetKinds } from "#/pages/flow/model/widget-kind";
import { leaveUser, renderForUser } from "#/pages/session/render-for-user";
import { HandleSettings } from "../schema/handle-settings";
import { HandleSection } from "./handle-section";

afterEach(() => {
  leaveUser();
});

/**
 * Spread over the schema of whichever kind is tested, so a kind also meets options meant for
 * others, such as a step beside a colour type.
 */
const options = {
  labels: ["One"],
  filters: [{ name: "Pictures", extensions: ["png"] }],
  step: 1,
  colorType: "HEX",
};

test("whatever stands in a field of an input, all inputs are drawn with their settings", async () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  // React reports errors from rendering here. The spy keeps them for the check below and prints
  // nothing.
  const logged = vi.spyOn(console, "error").mockReturnValue();
  const kinds = (Object.keys(widgetKinds) as WidgetKind[]).filter((kind) => factsOf(kind).settingRows);
  const sections = kinds.map((kind) => {
    const schema = { ...schemaOfKind(kind), "ui:options": options };
    const overrides = [{ path: [], schema: { type: "string" }, "ui:options": { selected: 1 } }];
    const def = { json_schema: schema, value: factsOf(kind).initial?.(schema), schema_overrides: overrides };
    // The index replaces whatever handle a copy has, so names stay unique in the section and its
    // rows can be looked up by name.
    const entries = spoiltCopies(def).map((copy, index) =>
      inputDef.read({ ...(copy as object), handle: `${index}` })!,
    );
    return pretendSection({ role: "author", entries });
  });
  const { unmount } = await renderForUser(
    sections.map((section, index) => (
      <div key={index}>
        <HandleSection section={section} />
        {section.$.allHandleNames.peek().map((name) => (
          <HandleSettings key={name} list={section} row={section.row(name)!} />
        ))}
      </div>
    )),
  );
  // Logged strings pass; an Error object anywhere among the arguments fails the test.
  expect(logged.mock.calls.flat().filter((each) => each instanceof Error)).toEqual([]);
  // An object put into text as it stands reads "[object Object]".
  expect(document.body.innerHTML).not.toContain("[object ");
  unmount();
  for (const section of sections) section.dispose();
});

/**
 * The comma after Item keeps the type parameter from being parsed as a JSX tag. Work repeated for
 * each of the 100 items would touch 100 × 40,000 = 4,000,000 parts.
 */
const many = <Item,>(item: (index: number) => Item) =>
  Array.from({ length: 40_000 }, (_, index) => item(index));

test.each([
  ["values", { enum: many(String) }, "1"],
  ["types", { anyOf: many(() => ({ type: "string" })) }, "1"],
  ["fields", { type: "object", properties: Object.fromEntries(many((index) => [index, {}])) }, {}],
])(
  "a list in which each of a hundred items has thousands of %s is drawn in a moment",
  async (_, items, item) => {
    onTestFinished(replaceDeployment({ endpoints: {} }));
    const def = { handle: "list", json_schema: { type: "array", items }, value: Array(100).fill(item) };
    const section = pretendSection({ role: "author", entries: [inputDef.read(def)!] });
    const workedMs = countWork();
    const { unmount } = await renderForUser(<HandleSection section={section} />);
    // Read before unmounting, so that taking the page down isn't counted.
    const time = workedMs();
    unmount();
    section.dispose();
    expect(time).toBeLessThan(2000);
  },
);
