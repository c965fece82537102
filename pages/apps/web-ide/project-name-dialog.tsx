/*
 * Holds a form with one field for a project's name and hands the trimmed name to onSubmit. It
 * closes only after that has succeeded, so the field keeps its text on failure. Title, button and
 * messages come from the caller, which lets creating and renaming share it.
 */
import { useState } from "react";
import { Field } from "#/pages/kit/fields/field";
import { FormDialog } from "#/pages/kit/form-dialog";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { LongTextInput } from "#/pages/preview/code/long-text-area";

interface ProjectNameDialogProps {
  readonly title: string;
  /** The words on the button. */
  readonly action: string;
  readonly done: string;
  /**
   * A key and not a finished text like done, because the error is put into it only when it is
   * known.
   */
  readonly failed: "webIde.createFailed" | "webIde.renameFailed";
  /**
   * Read once, when the dialog mounts. Later changes to it do not reach the field.
   */
  readonly name?: string;
  readonly onSubmit: (name: string) => Promise<unknown>;
  readonly onClose: () => void;
}

/** Asks what a project is called. What was written stays when the service refuses it. */
export function ProjectNameDialog(props: ProjectNameDialogProps) {
  const { title, action, done, failed, onSubmit, onClose } = props;
  const t = useTranslate();
  const [name, setName] = useState(props.name ?? "");
  const [isEmpty, setIsEmpty] = useState(false);
  const { isBusy, run } = useAction();

  async function submit(): Promise<void> {
    const written = name.trim();
    // A name of blanks alone counts as empty. It shows the error at the field and never reaches
    // onSubmit.
    if (!written) return setIsEmpty(true);
    const texts = { done, failed: (error: string) => t(failed, { error }) };
    if (await run(() => onSubmit(written), texts)) onClose();
  }

  return (
    <FormDialog
      title={title}
      action={action}
      isBusy={isBusy}
      onSubmit={() => void submit()}
      onClose={onClose}
    >
      <Field label={t("webIde.projectName")} error={isEmpty ? t("webIde.nameEmpty") : undefined}>
        <LongTextInput
          value={name}
          onFocus={({ currentTarget }) => currentTarget.select()}
          onChange={(text) => {
            // Any typing takes the error away, even if only blanks were typed. The next submit
            // checks again.
            setName(text);
            setIsEmpty(false);
          }}
        />
      </Field>
    </FormDialog>
  );
}
