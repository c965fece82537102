/*
 * Shows handle sections in the states that their owners can bring them into. The table of sections
 * maps each title to a function that opens a pretended store; a section calls that function on its
 * first render, draws the store and disposes of it when it leaves the page. Below these stand the
 * sections for inputs whose editors come from a package, built from the rows of one common inputs
 * store. All of them read the same packages through the context.
 */
import { useEffect, useState } from "react";
import { cell } from "#/base/cell";
import { ContentSectionStore } from "#/pages/designer/core/sections/content-section-store";
import type { HandleSectionStore } from "#/pages/designer/core/sections/handle-section-store";
import { HandleEditorContext } from "#/pages/designer/handles/handle-editor-context";
import { HandleSection } from "#/pages/designer/handles/sections/handle-section";
import { WidgetSection } from "#/pages/designer/handles/sections/widget-section";
import type { InputWidgetPackage } from "#/pages/flow/workspace/input-widgets";
import { Specimen } from "#/pages/kit/showcase/specimen";
import { pretendSection } from "./pretend-section";
import styles from "./node.module.css";

/**
 * This is also the schema of `city`, so the value 5 that a link gives it in the flow specimen
 * doesn't fit, while 1 fits the number schema of `extra`.
 */
const text = { type: "string" };
const number = { type: "number" };

/**
 * Group entries stand in the same list as the handles, so order matters: `city` comes before any
 * group, `days` and `from` follow "Time", and `accent` and `unit` follow "Look", which is marked
 * as collapsed. Specimens that need one handle take `slice(0, 1)`, which is `city`, so it has to
 * stay first.
 */
const grouped = [
  { handle: "city", json_schema: text, description: "Where the weather is wanted", value: "Hangzhou" },
  { group: "Time" },
  { handle: "days", json_schema: { type: "integer" }, value: 7 },
  { handle: "from", json_schema: { type: "string", format: "date" }, value: "2027-01-01" },
  { group: "Look", collapsed: true },
  { handle: "accent", json_schema: { type: "string", "ui:widget": "color" }, value: "#7D7FE9" },
  { handle: "unit", json_schema: { enum: ["km", "mi"] }, value: "km" },
];

const outputs = [
  { handle: "report", json_schema: { type: "string", "ui:widget": "text" } },
  { handle: "days", json_schema: { type: "array", items: { type: "object" } } },
];

const moreOutputs = [{ handle: "places", json_schema: { type: "array", items: { type: "string" } } }];

/**
 * The widget is named by package and widget with "::" between them. Both parts have to match the
 * entry in `widgets$`: package "maps", widget "place".
 */
const place = { type: "string", "ui:widget": "maps::place" };
/**
 * The first handle adds a title and a value to the common schema; the second has neither, so both
 * cases can be seen.
 */
const places = [
  { handle: "home", json_schema: { ...place, "ui:options": { title: "Place on a map" } }, value: "Hangzhou" },
  { handle: "work", json_schema: place },
];

/**
 * One cell for the whole module, which all specimens here share through the context.
 */
const widgets$ = cell<readonly InputWidgetPackage[]>([
  {
    packageName: "maps",
    displayName: "Maps",
    icon: ":carbon:map:",
    render: "",
    packageDir: "",
    widgets: [{ name: "place", label: "Place on a map", jsonSchema: text }],
  },
]);

/** Each kind of section, with what its owner can do there. */
const sections = {
  "Inputs that an author puts in groups": () => pretendSection({ role: "author", entries: grouped }),
  "The same in a flow: connected, wrong and additional ones": () =>
    pretendSection({
      role: "user",
      entries: grouped,
      additional: [{ handle: "extra", json_schema: number }],
      links: [
        { handle: "city", value: 5 },
        { handle: "days", from_node: [{ node_id: "calendar", output_handle: "days" }] },
        { handle: "accent", value: "#7D7FE9" },
        { handle: "extra", value: 1 },
      ],
    }),
  "Inputs with those that nodes may add": () =>
    pretendSection({ role: "author", entries: grouped.slice(0, 1), additional: [{ handle: "extra" }] }),
  // Outputs carry no values here, and the additional one stands apart from the entries.
  Outputs: () => pretendSection({ type: "outputs", role: "user", entries: outputs, additional: moreOutputs }),
  "Values that stand in a flow": () =>
    pretendSection({ type: "value", role: "author", entries: grouped.slice(0, 1) }),
  "A section without handles": () => pretendSection({ role: "author", entries: [] }),
} satisfies Record<string, () => HandleSectionStore>;

export function SectionSpecimens() {
  return (
    <HandleEditorContext value={{ inputWidgets$: widgets$ }}>
      {Object.entries(sections).map(([title, open]) => (
        <Specimen key={title} title={title}>
          <Section open={open} />
        </Specimen>
      ))}
      <Specimen title="Inputs whose editors packages bring">
        <WidgetSections />
      </Specimen>
    </HandleEditorContext>
  );
}

/** As nodes show them below their inputs. */
function WidgetSections() {
  // This store has to exist before the sections, because the next initializer reads its rows.
  const [inputs] = useState(() => pretendSection({ role: "author", entries: places }));
  // Reads the rows once, without subscribing. The list of sections is fixed from the first render
  // on.
  const [sections] = useState(() =>
    inputs.widgetHandles$.peek().map((row) => new ContentSectionStore("inputHandle", { inputs, row }, {})),
  );
  // The effect does nothing but return its cleanup, which disposes of the store when the component
  // goes away.
  useEffect(() => () => inputs.dispose(), [inputs]);
  return (
    <div className={styles.node}>
      {sections.map((section) => (
        <WidgetSection key={section.content.row.name} section={section} />
      ))}
    </div>
  );
}

function Section({ open }: { readonly open: () => HandleSectionStore }) {
  // The function itself is handed over, not its result, so React calls it for the first render and
  // later renders don't open another store.
  const [section] = useState(open);
  useEffect(() => () => section.dispose(), [section]);
  return (
    <div className={styles.node}>
      <HandleSection section={section} />
    </div>
  );
}
