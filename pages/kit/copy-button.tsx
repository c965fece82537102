import { IconButton } from "./icon-button";
import { useCopy } from "./use-copy";
import { useTranslate } from "./use-translate";

interface CopyButtonProps {
  /** The newest text, when the button is pressed. */
  readonly read: () => string;
  readonly className?: string | undefined;
  /** Is said when it has been copied. */
  readonly copied?: string;
  /** Is said when it could not be copied. */
  readonly failed?: string;
}

/** Copies a text, and then says so. */
export function CopyButton({ read, className, copied, failed }: CopyButtonProps) {
  const t = useTranslate();
  const copy = useCopy();
  return (
    <IconButton
      label={t("copy")}
      icon="i-hugeicons:copy-01"
      tooltip={false} // there are many of these buttons
      className={className}
      onClick={() => void copy(read(), copied, failed)}
    />
  );
}
