import { useEffect, useState } from "react";
import type { HandleRowStore } from "#/pages/designer/handles/model/handle-row-store";
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { useValue } from "#/pages/kit/use-value";
import styles from "./schema-text-editor.module.css";

interface SchemaTextEditorProps {
  readonly row: HandleRowStore;
  readonly readOnly: boolean;
}

/** The type of a handle as JSON, for what has no setting of its own. */
export function SchemaTextEditor({ row, readOnly }: SchemaTextEditorProps) {
  const [text] = useState(() => row.openSchemaText());
  useEffect(() => () => text.dispose(), [text]);
  const fault = useValue(text.fault$);
  return (
    <>
      <DesignerInput
        multiline
        monospace
        aria-label="JSON Schema"
        value={useValue(text.text$)}
        minHeight={96}
        maxHeight={400}
        readOnly={readOnly}
        onChange={(next) => text.text$.set(next)}
      />
      {fault && (
        <p role="status" className={styles.fault}>
          {fault}
        </p>
      )}
    </>
  );
}
