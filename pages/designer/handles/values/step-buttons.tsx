/*
 * Draws a pair of small buttons, up and down, that report a direction of 1 or -1 to `onStep`. How
 * far a step goes and where it ends is left to the caller. The buttons stay out of the tab order,
 * and pressing one doesn't take the focus from the field.
 */
import { MiniButton } from "#/pages/designer/kit/mini-button";
import { useLanguage } from "#/pages/kit/use-translate";
import kitWords from "#/texts/source/tables/kit";
import { tableTranslate } from "#/texts/table-translate";
import styles from "./step-buttons.module.css";

interface StepButtonsProps {
  readonly onStep: (direction: -1 | 1) => void;
}

/** For the pointer: keys step in the field itself. */
export function StepButtons({ onStep }: StepButtonsProps) {
  const words = tableTranslate(kitWords, useLanguage());
  const button = (direction: -1 | 1, label: string, icon: string) => (
    <MiniButton
      label={label}
      icon={icon}
      tabIndex={-1}
      className={styles.step}
      onPointerDown={(event) => event.preventDefault()} // whoever is typing goes on
      onClick={() => onStep(direction)}
    />
  );
  return (
    <span className={styles.steps}>
      {button(1, words("increase"), "i-codicon:chevron-up")}
      {button(-1, words("decrease"), "i-codicon:chevron-down")}
    </span>
  );
}
