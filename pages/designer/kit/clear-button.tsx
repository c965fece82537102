import { useTranslate } from "#/pages/kit/use-translate";
import { MiniButton } from "./mini-button";
import styles from "./clear-button.module.css";

interface ClearButtonProps {
  readonly onClear: () => void;
  /** The class of an icon. */
  readonly icon?: string | undefined;
  /** The value has the button's room until somebody points at it. */
  readonly isOver?: boolean;
}

/** Takes the value of the control away in which it stands. */
export function ClearButton({ onClear, icon = "i-codicon:close", isOver = false }: ClearButtonProps) {
  const t = useTranslate();
  return (
    <MiniButton
      label={t("clear")}
      icon={icon}
      className={isOver ? styles.over : undefined}
      onPointerDown={(event) => event.preventDefault()} // whoever is typing goes on
      onClick={onClear}
    />
  );
}
