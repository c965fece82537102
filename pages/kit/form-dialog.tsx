import { type ComponentProps, useId } from "react";
import { Button } from "./button";
import { Dialog } from "./dialog";
import { useTranslate } from "./use-translate";

interface FormDialogProps extends Omit<ComponentProps<typeof Dialog>, "actions"> {
  /** The words on the button that submits. */
  readonly action: string;
  readonly isBusy: boolean;
  /** Something must be mended first. */
  readonly disabled?: boolean;
  readonly onSubmit: () => void;
}

/** Fields to fill in, over the page. The Enter key submits them too. */
export function FormDialog(props: FormDialogProps) {
  const { action, isBusy, disabled = false, onSubmit, children, ...dialog } = props;
  const t = useTranslate();
  const id = useId();
  return (
    <Dialog
      {...dialog}
      actions={
        <>
          <Button onClick={dialog.onClose}>{t("cancel")}</Button>
          <Button type="submit" form={id} variant="primary" busy={isBusy} disabled={disabled && !isBusy}>
            {action}
          </Button>
        </>
      }
    >
      <form
        id={id}
        autoComplete="off"
        onSubmit={(event) => {
          event.preventDefault();
          if (isBusy || disabled) return;
          const form = event.currentTarget;
          onSubmit();
          // Where something must be mended first, the user goes on.
          requestAnimationFrame(() => form.querySelector<HTMLElement>("[aria-invalid]")?.focus());
        }}
      >
        {children}
      </form>
    </Dialog>
  );
}
