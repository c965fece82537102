import type { SchemaText } from "#/pages/designer/handles/model/schema-text";
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { useValue } from "#/pages/kit/use-value";
import styles from "./schema-text-editor.module.css";

interface SchemaTextEditorProps {
  readonly text: SchemaText;
  readonly readOnly: boolean;
}

/** The type of a handle as JSON, for what has no setting of its own. */
export function SchemaTextEditor({ text, readOnly }: SchemaTextEditorProps) {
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
