import { Button } from "#/pages/kit/button";
import styles from "./column-switch.module.css";

interface ColumnSwitchProps {
  readonly icon: string;
  /** What it leads to. */
  readonly children: string;
  readonly onClick: () => void;
}

/** In a narrow window either the assistant or the workflow shows, and this leads to the other one. */
export function ColumnSwitch(props: ColumnSwitchProps) {
  return (
    <div className={styles.switch}>
      <Button small {...props} />
    </div>
  );
}
