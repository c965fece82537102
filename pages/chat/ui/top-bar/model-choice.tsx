/*
 * Shows the current model's label as the trigger of a menu, and in the menu the models to choose
 * from. The choice lives in the settings store: a click writes the id there, and the subscription
 * brings it back to move the label and the tick.
 */
import { Badge } from "#/pages/kit/badge";
import { Menu, MenuContent, MenuItem, MenuTrigger } from "#/pages/kit/menu";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { AISettingsStore } from "../../data/ai-settings-store";
import { modelOptions } from "./model-options";
import styles from "./model-choice.module.css";

interface ModelChoiceProps {
  readonly settings: AISettingsStore;
}

/** The model that answers, and the others that one can have instead. */
export function ModelChoice({ settings }: ModelChoiceProps) {
  const t = useTranslate();
  const { modelId: currentId } = useValue(settings.$.settings$);
  // Has the current id among its entries even if that isn't offered, which the non-null assertion
  // on find below relies on. An unknown id "x" gives four entries, with "x" first as both id and
  // label.
  const options = modelOptions(currentId);
  return (
    <Menu>
      <MenuTrigger className={styles.trigger}>
        <span className={styles.name}>{options.find(({ modelId }) => modelId === currentId)!.label}</span>
        <i className="i-hugeicons:arrow-down-01" aria-hidden />
      </MenuTrigger>
      <MenuContent>
        {options.map(({ modelId, label, isRecommended }) => (
          <MenuItem
            key={modelId}
            className={styles.option}
            aria-current={modelId === currentId}
            onClick={() => settings.setModelId(modelId)}
          >
            <span className={styles.label}>
              {label}
              {isRecommended && <Badge variant="secondary">{t("chat.ai-settings.recommended")}</Badge>}
            </span>
            <span className={styles.id}>{modelId}</span>
            {modelId === currentId && <i className="i-hugeicons:tick-02" aria-hidden />}
          </MenuItem>
        ))}
      </MenuContent>
    </Menu>
  );
}
