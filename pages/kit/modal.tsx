import { Dialog as Kit } from "@base-ui/react/dialog";
import clsx from "clsx";
import { type ComponentProps, type FocusEvent, type MouseEvent, useLayoutEffect } from "react";
import { FieldContext } from "./fields/use-field";
import { ignoreHeldKeys } from "./held-keys";
import { isKeyboardFree } from "./keyboard-holder";
import { keepPlace } from "./way-back";
import styles from "./modal.module.css";

interface ModalProps extends Omit<ComponentProps<typeof Kit.Popup>, "className"> {
  readonly open?: boolean;
  /** The user wants to leave. */
  readonly onClose: () => void;
  /** It must be answered: a click beside it does nothing, and a held key doesn't repeat. */
  readonly isQuestion?: boolean;
  readonly className?: string | undefined;
}

/**
 * Whatever lies over the page and keeps the keyboard to itself. Dialogs, questions and drawers are made of it. One that a
 * field has opened is no part of that field, nor of its form.
 */
export function Modal({
  open = true,
  onClose,
  isQuestion = false,
  className,
  children,
  ...popup
}: ModalProps) {
  return (
    <Kit.Root open={open} onOpenChange={(isOpen) => isOpen || onClose()} disablePointerDismissal={isQuestion}>
      <Kit.Portal>
        <Kit.Backdrop forceRender className={styles.veil} onMouseDown={keepFocus} />
        <Kit.Popup
          role={isQuestion ? "alertdialog" : "dialog"}
          className={clsx(styles.popup, className)}
          onSubmit={(event) => event.stopPropagation()}
          onBlur={holdKeyboard}
          finalFocus={false} // the kit gives it to whatever has opened something before
          {...popup}
        >
          <FieldContext value={undefined}>{children}</FieldContext>
          <KeyGuard freshOnly={isQuestion} />
        </Kit.Popup>
      </Kit.Portal>
    </Kit.Root>
  );
}

/** A click beside it moves the focus nowhere. */
function keepFocus(event: MouseEvent): void {
  event.preventDefault();
}

/** A button that is switched off lets go of the keyboard, as "Next" does at the last picture. Other keys still work here. */
function holdKeyboard({ currentTarget: popup }: FocusEvent<HTMLElement>): void {
  requestAnimationFrame(() => {
    if (isKeyboardFree()) popup.focus({ preventScroll: true });
  });
}

function KeyGuard({ freshOnly }: { readonly freshOnly: boolean }) {
  useLayoutEffect(() => ignoreHeldKeys({ freshOnly }), [freshOnly]);
  useLayoutEffect(keepPlace, []);
  return null;
}

export const ModalTitle = Kit.Title;
export const ModalDescription = Kit.Description;
