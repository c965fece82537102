import { TextInput } from "../text-input";
import styles from "./showcase-page.module.css";
import { Specimen } from "./specimen";

export function Fields() {
  return (
    <Specimen title="Text">
      <TextInput aria-label="Empty" className={styles.field} placeholder="A placeholder" />
      <TextInput aria-label="Filled" className={styles.field} defaultValue="An entry" />
      <TextInput aria-label="Disabled" className={styles.field} defaultValue="Disabled" disabled />
    </Specimen>
  );
}
