/*
 * Offers the actions on one input's value behind a settings button; it keeps no state of its own
 * and only calls back, so what resetting or clearing means is up to the caller.
 */
import { IconButton } from "#/pages/kit/icon-button";
import { Menu, MenuContent, MenuItem, MenuTrigger } from "#/pages/kit/menu";
import { useTranslate } from "#/pages/kit/use-translate";
import styles from "./block-run-form.module.css";

interface InputMenuProps {
  /**
   * Picks the wording of the first item, and is turned round when that item is clicked.
   */
  readonly isForgotten: boolean;
  readonly disabled: boolean;
  /**
   * Gets the state to change to, not the present one: while `isForgotten` is false, a click passes
   * true.
   */
  readonly onForget: (isForgotten: boolean) => void;
  readonly onReset: () => void;
  readonly onClear: () => void;
}

/** What can be done with the value of one input. */
export function InputMenu({ isForgotten, disabled, onForget, onReset, onClear }: InputMenuProps) {
  const t = useTranslate();
  return (
    <Menu>
      <MenuTrigger
        disabled={disabled}
        className={styles.menu}
        render={<IconButton label={t("applets.runtimeInputs.settings")} icon="i-hugeicons:settings-01" />}
      />
      <MenuContent>
        <MenuItem onClick={() => onForget(!isForgotten)}>
          {t(isForgotten ? "applets.remember.false" : "applets.remember.true")}
        </MenuItem>
        <MenuItem onClick={onReset}>{t("applets.reset")}</MenuItem>
        <MenuItem danger onClick={onClear}>
          {t("applets.clear")}
        </MenuItem>
      </MenuContent>
    </Menu>
  );
}
