import { useEffect, useState } from "react";
import styles from "#/pages/designer/kit/showcase/showcase.module.css";
import type { InputHandleDef, JsonSchema } from "#/pages/flow/model/handle-definition";
import type { HandleRole } from "#/pages/flow/model/handle-list";
import { SchemaChecks } from "#/pages/flow/model/schema-check/schema-checks";
import { createWidgetSchema } from "#/pages/flow/model/widget-schema";
import { factsOf, type WidgetKind, widgetKinds } from "#/pages/flow/model/widget-kind";
import { Specimen } from "#/pages/kit/showcase/specimen";
import { useI18n } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { HandleListRow } from "../rows/handle-list-row";
import { PretendHandles } from "./pretend-handles";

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
  const { lang$ } = useI18n();
  const [{ list, checks }] = useState(() => {
    const ownChecks = new SchemaChecks();
    const surroundings = { language$: lang$, checkBySchema: ownChecks.check.bind(ownChecks) };
    return { list: new PretendHandles({ role, entries: defs, surroundings }), checks: ownChecks };
  });
  useEffect(
    () => () => {
      list.dispose();
      checks.dispose();
    },
    [list, checks],
  );
  const rows = useValue(list.$.handles).filter((entry) => typeof entry !== "string");
  return (
    <div className={styles.card} style={{ width: 560 }}>
      {rows.map((row) => (
        <HandleListRow key={row.name} list={list} row={row} />
      ))}
    </div>
  );
}
