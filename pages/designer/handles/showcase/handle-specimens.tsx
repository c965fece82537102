import { useEffect, useState } from "react";
import styles from "#/pages/designer/kit/showcase/showcase.module.css";
import type { InputHandleDef } from "#/pages/flow/model/handle-definition";
import type { HandleRole } from "#/pages/flow/model/handle-list";
import { SchemaChecks } from "#/pages/flow/model/schema-check/schema-checks";
import { factsOf, type WidgetKind, widgetKinds } from "#/pages/flow/model/widget-kind";
import { Specimen } from "#/pages/kit/showcase/specimen";
import { useI18n } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { HandleListRow } from "../rows/handle-list-row";
import { schemaOfKind } from "./kind-schemas";
import { PretendHandles } from "./pretend-handles";

const kinds = (Object.keys(widgetKinds) as WidgetKind[]).filter(
  (kind) => kind !== "allOf" && kind !== "oneOf",
);

const defs: readonly InputHandleDef[] = kinds.map((kind) => {
  const schema = schemaOfKind(kind);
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
