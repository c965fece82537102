/*
 * Lets the user rename, re-address, remove and add the attachments of one example. It holds no
 * state of its own: every edit builds a new array from the attachments it was given and hands the
 * whole of it to onChange, and the change shows once the parent passes that array back. Rows are
 * known by their position, so an edit or a removal acts on the index at which the row was drawn.
 */
import type { AgentExample } from "#/pages/client/records/agent";
import { Button } from "#/pages/kit/button";
import { IconButton } from "#/pages/kit/icon-button";
import { InSteps } from "#/pages/kit/in-steps";
import { useTranslate } from "#/pages/kit/use-translate";
import { LongTextInput } from "#/pages/preview/code/long-text-area";
import styles from "./example-editor.module.css";

/**
 * The field is optional on an example. The editor works on the array alone, so whoever draws it
 * has to put an empty array in place of a missing one.
 */
type Attachments = NonNullable<AgentExample["attachments"]>;

interface AttachmentsEditorProps {
  readonly attachments: Attachments;
  /**
   * Gets the full new list rather than the one attachment that changed.
   */
  readonly onChange: (attachments: Attachments) => void;
}

/** The files that an example brings along, by their addresses. */
export function AttachmentsEditor({ attachments, onChange }: AttachmentsEditorProps) {
  const t = useTranslate();
  // Both texts serve as label and placeholder in every row, so they are looked up once here and
  // not again per row.
  const [name, url] = [t("chatAgent.examples.attachments.name"), t("chatAgent.examples.attachments.url")];
  return (
    <fieldset className={styles.group}>
      <legend>{t("chatAgent.examples.attachments.label")}</legend>
      {attachments.length === 0 && <p className={styles.none}>{t("chatAgent.examples.attachments.empty")}</p>}
      <InSteps
        items={attachments}
        draw={(attachment, index) => (
          <div key={index} className={styles.attachment}>
            <i className="i-hugeicons:file-01" aria-hidden />
            <LongTextInput
              className={styles.name}
              aria-label={name}
              placeholder={name}
              value={attachment.name ?? ""}
              onChange={(text) => onChange(attachments.with(index, { ...attachment, name: text }))}
            />
            <LongTextInput
              aria-label={url}
              placeholder={url}
              value={attachment.url ?? attachment.path ?? ""}
              onChange={(text) => onChange(attachments.with(index, { name: attachment.name, url: text }))}
            />
            <IconButton
              icon="i-hugeicons:delete-02"
              label={t("delete")}
              tooltip={false}
              onClick={() => onChange(attachments.toSpliced(index, 1))}
            />
          </div>
        )}
      />
      <Button
        small
        variant="quiet"
        icon="i-hugeicons:add-01"
        onClick={() => onChange([...attachments, { url: "", name: "" }])}
      >
        {t("chatAgent.examples.attachments.add")}
      </Button>
    </fieldset>
  );
}
