/*
 * Draws samples of the settings editors for a showcase. The first specimen has an entry for each
 * kind whose facts name setting rows, and the second shows the editor of what a node may add, once
 * enabled and once disabled. Every sample makes its own stores on its first render and keeps them
 * in state, so an edit stays in the sample where it was made.
 */
import { useState } from "react";
import { cell } from "#/base/cell";
import { equalData } from "#/base/equality";
import { HandleSchemaEditor } from "#/pages/designer/handles/schema/handle-schema-editor";
import { TypeSettings } from "#/pages/designer/handles/schema/type-settings";
import { kindRules } from "#/pages/flow/handles/kind-menu";
import { SchemaWidgetStore } from "#/pages/flow/handles/schema-widget-store";
import type { JsonSchema } from "#/pages/flow/model/handle-definition";
import { factsOf, type WidgetKind, widgetKinds } from "#/pages/flow/model/widget-kind";
import { Specimen } from "#/pages/kit/showcase/specimen";
import { schemaOfKind } from "./kind-schemas";
import showcase from "#/pages/designer/kit/showcase/showcase.module.css";
import styles from "./value-specimens.module.css";

/**
 * Worked out once, when the module loads. A kind without `settingRows` is dropped here, so it gets
 * no sample at all.
 */
const kinds = (Object.keys(widgetKinds) as WidgetKind[]).filter((kind) => factsOf(kind).settingRows);

/** What an author sets of the values of each kind, and what a block says of all handles that nodes may add to it. */
export function SchemaSpecimens() {
  return (
    <>
      <Specimen title="Types with their settings, for who can change them">
        {kinds.map((kind) => (
          <Type key={kind} kind={kind} />
        ))}
      </Specimen>
      <Specimen title="What handles can be that a node adds, and the same for who can only look">
        <Restriction disabled={false} />
        <Restriction disabled />
      </Specimen>
    </>
  );
}

function useSchema(kind: WidgetKind): SchemaWidgetStore {
  // The initializer runs on the first render only, so later renders keep the store and the edits
  // in it. A new `kind` for the same component would not replace the store; the key in the list
  // gives each kind a component of its own.
  const [schema] = useState(
    () => new SchemaWidgetStore(cell<JsonSchema | undefined>(schemaOfKind(kind), equalData), true),
  );
  return schema;
}

function Type({ kind }: { readonly kind: WidgetKind }) {
  const [source] = useState({
    role: "author" as const,
    serializeForCache$: cell(false),
    executorName$: cell<string | undefined>(undefined),
  });
  return (
    <div className={`${showcase.section} ${styles.settings}`}>
      <TypeSettings
        widget={useSchema(kind)}
        level=""
        name={kind}
        label={kind}
        allows={kindRules.input}
        disabled={false}
        source={source}
      />
    </div>
  );
}

function Restriction({ disabled }: { readonly disabled: boolean }) {
  // State keeps the cells of the first render. The handle starts as nullable, and the switch for
  // null writes straight back to `nullable$`.
  const [{ nullable$, kind$, description$ }] = useState({
    nullable$: cell(true),
    kind$: cell<string | undefined>("place"),
    description$: cell<string | undefined>("Where the weather is wanted"),
  });
  return (
    <div className={`${showcase.section} ${styles.settings}`}>
      <HandleSchemaEditor
        schema={useSchema("object")}
        nullable$={nullable$}
        kind$={kind$}
        description$={description$}
        allows={kindRules.restriction}
        onAllowNull={(isAllowed) => nullable$.set(isAllowed)}
        canDescribe={!disabled}
        disabled={disabled}
        level=" "
      />
    </div>
  );
}
