/*
 * Draws the form for one example and reports each edit as a whole new example, made by copying the
 * old one and replacing a single field. It keeps nothing itself, so the parent must feed the
 * changed example back for the fields to show it. The example's type decides whether a description
 * or a cover with its video mark can be edited. Slot values appear only if there are slot keys,
 * and the attachments are left to AttachmentsEditor, whose new list is put into the example here.
 */
import { shownLine } from "#/base/foreign-text/shown-line";
import type { AgentExample } from "#/pages/client/records/agent";
import { Checkbox } from "#/pages/kit/fields/checkbox";
import { Field } from "#/pages/kit/fields/field";
import { InSteps } from "#/pages/kit/in-steps";
import { useTranslate } from "#/pages/kit/use-translate";
import { LongTextInput } from "#/pages/preview/code/long-text-area";
import { AttachmentsEditor } from "./attachments-editor";
import styles from "./example-editor.module.css";

interface ExampleEditorProps {
  /**
   * A missing description, slot value or list of attachments is shown as empty and isn't written
   * into the example until the user edits that field.
   */
  readonly example: AgentExample;
  /** The places of the agent's sample message that an example fills. */
  readonly slotKeys: readonly string[];
  /**
   * Gets a new object on each edit and leaves the given example untouched, which lets the parent
   * compare its draft with what was saved.
   */
  readonly onChange: (example: AgentExample) => void;
}

/** All fields of one example. */
export function ExampleEditor({ example, slotKeys, onChange }: ExampleEditorProps) {
  const t = useTranslate();
  // A slot value is merged into the others: with values {a: "1"}, typing "2" for b gives {a: "1",
  // b: "2"}. This also works when the example has no slot values yet, since spreading undefined
  // adds nothing.
  return (
    <div className={styles.fields}>
      <Field label={t("chatAgent.examples.title.label")}>
        <LongTextInput
          placeholder={t("chatAgent.examples.title.placeholder")}
          value={example.title}
          onChange={(title) => onChange({ ...example, title })}
        />
      </Field>
      {example.type === "list" ? (
        <Field label={t("chatAgent.examples.description.label")}>
          <LongTextInput
            placeholder={t("chatAgent.examples.description.placeholder")}
            value={example.description ?? ""}
            onChange={(description) => onChange({ ...example, description })}
          />
        </Field>
      ) : (
        <>
          <Field label={t("chatAgent.examples.coverUrl.label")}>
            <LongTextInput
              placeholder={t("chatAgent.examples.coverUrl.placeholder")}
              value={example.coverUrl}
              onChange={(coverUrl) => onChange({ ...example, coverUrl })}
            />
          </Field>
          <Checkbox
            label={t("chatAgent.examples.isVideo")}
            checked={example.isVideo ?? false}
            onChange={(isVideo) => onChange({ ...example, isVideo })}
          />
        </>
      )}
      {slotKeys.length > 0 && (
        <fieldset className={styles.group}>
          <legend>{t("chatAgent.examples.slotValues.label")}</legend>
          <InSteps
            items={slotKeys}
            lines={3}
            draw={(key) => (
              <Field key={key} label={shownLine(key)}>
                <LongTextInput
                  placeholder={t("chatAgent.examples.slotValues.placeholder")}
                  value={example.slotValues?.[key] ?? ""}
                  onChange={(value) =>
                    onChange({ ...example, slotValues: { ...example.slotValues, [key]: value } })
                  }
                />
              </Field>
            )}
          />
        </fieldset>
      )}
      <AttachmentsEditor
        attachments={example.attachments ?? []}
        onChange={(attachments) => onChange({ ...example, attachments })}
      />
    </div>
  );
}
