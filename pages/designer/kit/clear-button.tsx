import { useTranslate } from "#/pages/kit/use-translate";
import { MiniButton } from "./mini-button";

interface ClearButtonProps {
  readonly onClear: () => void;
  /** The class of an icon. */
  readonly icon?: string | undefined;
}

/** Takes the value of the control away in which it stands. */
export function ClearButton({ onClear, icon = "i-codicon:close" }: ClearButtonProps) {
  const t = useTranslate();
  return (
    <MiniButton
      label={t("clear")}
      icon={icon}
      onPointerDown={(event) => event.preventDefault()} // whoever is typing goes on
      onClick={onClear}
    />
  );
}
