/*
 * Shows one handle for nearly every widget kind, once for the author and once for the user. The
 * definitions are built once on loading and given to a separate section for each role. A section
 * comes with its own schema checks, and both live as long as the component.
 */
import { useEffect, useState } from "react";
import type { InputHandleDef } from "#/pages/flow/model/handle-definition";
import type { HandleRole } from "#/pages/flow/model/handle-list";
import { SchemaChecks } from "#/pages/flow/model/schema-check/schema-checks";
import { factsOf, type WidgetKind, widgetKinds } from "#/pages/flow/model/widget-kind";
import { Specimen } from "#/pages/kit/showcase/specimen";
import { useI18n } from "#/pages/kit/use-translate";
import { HandleSection } from "../sections/handle-section";
import { schemaOfKind } from "./kind-schemas";
import { pretendSection } from "./pretend-section";
import styles from "./node.module.css";

const kinds = (Object.keys(widgetKinds) as WidgetKind[]).filter(
  (kind) => kind !== "allOf" && kind !== "oneOf",
);

/**
 * The kind serves as the handle's name, which keeps names unique. Kinds without an initial value
 * start with undefined.
 */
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
  // List and checks are made together because the list's rows call the checks. The page's language
  // replaces the fixed one of the pretended surroundings.
  const [{ list, checks }] = useState(() => {
    const ownChecks = new SchemaChecks();
    const surroundings = { language$: lang$, checkBySchema: ownChecks.check.bind(ownChecks) };
    return { list: pretendSection({ role, entries: defs, surroundings }), checks: ownChecks };
  });
  useEffect(
    () => () => {
      // The list goes first, as its rows still refer to the checks.
      list.dispose();
      checks.dispose();
    },
    [list, checks],
  );
  return (
    <div className={styles.node}>
      <HandleSection section={list} />
    </div>
  );
}
