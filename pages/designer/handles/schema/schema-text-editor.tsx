/*
 * Shows a schema as editable JSON, with its fault below. Each change goes to `text$` as typed,
 * even if it isn't valid JSON yet. The `SchemaText` belongs to the caller, which also disposes it.
 */
import { ContentBox } from "#/pages/designer/kit/content-box";
import type { SchemaText } from "#/pages/flow/handles/schema-text";
import { useValue } from "#/pages/kit/use-value";
import { CodeEditor } from "#/pages/preview/code/code-editor";
import styles from "./schema-text-editor.module.css";

interface SchemaTextEditorProps {
  readonly text: SchemaText;
  readonly readOnly: boolean;
}

/** The type of a handle as JSON, for what has no setting of its own. */
export function SchemaTextEditor({ text, readOnly }: SchemaTextEditorProps) {
  // Read from the same object that takes the edits; the message disappears as soon as this is
  // empty.
  const fault = useValue(text.fault$);
  return (
    <>
      <ContentBox maxHeight={400} className={styles.text}>
        <CodeEditor
          wraps
          language="json"
          label="JSON Schema"
          text={useValue(text.text$)}
          readOnly={readOnly}
          onChange={(next) => text.text$.set(next)}
        />
      </ContentBox>
      {fault && (
        <p role="status" className={styles.fault}>
          {fault}
        </p>
      )}
    </>
  );
}
