import { type ReactNode, useId } from "react";
import { Switch } from "#/pages/kit/fields/switch";
import styles from "./optional-setting.module.css";

interface OptionalSettingProps {
  readonly label: string;
  readonly isOn: boolean | undefined;
  readonly onToggle: (isOn: boolean) => void;
  /** The control for the value, which shows while the setting is on. */
  readonly children: ReactNode;
}

/** A setting that takes effect only when the user wants it to. */
export function OptionalSetting({ label, isOn = false, onToggle, children }: OptionalSettingProps) {
  const id = useId();
  return (
    <div className={styles.setting}>
      <div className={styles.head}>
        <label htmlFor={id}>{label}</label>
        <Switch id={id} aria-label={label} checked={isOn} onCheckedChange={onToggle} />
      </div>
      {isOn && children}
    </div>
  );
}
