import { useEffect, useState } from "react";
import { cell } from "#/base/cell";
import { equalData } from "#/base/equality";
import styles from "#/pages/designer/kit/showcase/showcase.module.css";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { HandleGroup, InputHandleDef, JsonSchema } from "#/pages/flow/model/handle-definition";
import type { HandleRole } from "#/pages/flow/model/handle-list";
import { SchemaChecks } from "#/pages/flow/model/schema-check/schema-checks";
import { createWidgetSchema } from "#/pages/flow/model/widget-schema";
import { factsOf, type WidgetKind, widgetKinds } from "#/pages/flow/model/widget-kind";
import { Specimen } from "#/pages/kit/showcase/specimen";
import { useI18n } from "#/pages/kit/use-translate";
import { HandleCells } from "../model/handle-cells";
import { HandleRowStore } from "../model/handle-row-store";
import { renamingMessage } from "../model/name-refusal";
import { HandleListRow } from "../rows/handle-list-row";

/** Schemas that show more than the empty one of their kind. */
const schemas: Partial<Record<WidgetKind, JsonSchema>> = {
  select: { enum: ["km", "mi"], "ui:options": { labels: ["Kilometres"] } },
  multiSelect: { type: "array", uniqueItems: true, items: { enum: ["sun", "rain", "snow"] } },
  object: { type: "object", properties: { city: { type: "string" }, days: { type: "integer" } } },
  array: { type: "array", items: { type: "string" } },
  anyOf: { anyOf: [{ type: "string" }, { type: "object", properties: { city: { type: "string" } } }] },
};

const kinds = (Object.keys(widgetKinds) as WidgetKind[]).filter(
  (kind) => kind !== "allOf" && kind !== "oneOf",
);

const defs: readonly InputHandleDef[] = kinds.map((kind) => {
  const schema = schemas[kind] ?? createWidgetSchema(kind);
  return { handle: kind, json_schema: schema, value: factsOf(kind).initial?.(schema) };
});

/** A handle of every kind, as its author and as who uses the block sees it. */
export function HandleSpecimens() {
  return (["author", "user"] as const).map((role) => (
    <Specimen key={role} title={`Handles of every kind, for the ${role}`}>
      <Handles role={role} />
    </Specimen>
  ));
}

function Handles({ role }: { readonly role: HandleRole }) {
  const words = useDesignerTexts();
  const { lang$ } = useI18n();
  const [{ rows, checks }] = useState(() => {
    const cells = new HandleCells({
      defs$: cell<readonly (InputHandleDef | HandleGroup)[] | undefined>(defs, equalData),
    });
    const ownChecks = new SchemaChecks();
    const surroundings = {
      language$: lang$,
      pathExists$: cell({}),
      checkPathExists: () => Promise.resolve(true),
      checkBySchema: ownChecks.check.bind(ownChecks),
    };
    const stores = kinds.map((name) => {
      const source = { name, role, kindRule: "input" as const, ...cells.of(name) };
      return new HandleRowStore(source, surroundings);
    });
    return { rows: stores, checks: ownChecks };
  });
  useEffect(
    () => () => {
      for (const row of rows) row.dispose();
      checks.dispose();
    },
    [rows, checks],
  );
  return (
    <div className={styles.card} style={{ width: 560 }}>
      {rows.map((row) => (
        <HandleListRow
          key={row.name}
          row={row}
          refuse={(name) => renamingMessage(words, "handle", name, row.name, kinds)}
          onRename={() => {}}
        />
      ))}
    </div>
  );
}
