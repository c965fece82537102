import type { Writable } from "#/base/cell";
import { useTranslate } from "#/pages/kit/use-translate";
import { PackagePicker } from "#/pages/packages/package-picker";

interface ChatToolPickerProps {
  /** Gets the name of the package whose tools are chosen. */
  readonly tools$: Writable<readonly string[]>;
  readonly onClose: () => void;
}

/** Adds the tools of a package to a conversation or an agent. */
export function ChatToolPicker({ tools$, onClose }: ChatToolPickerProps) {
  const t = useTranslate();
  return (
    <PackagePicker
      title={t("chatAgent.addTool")}
      onPickPackage={({ name }) => {
        tools$.set([...new Set([...tools$.peek(), name])]);
        onClose();
      }}
      onClose={onClose}
    />
  );
}
