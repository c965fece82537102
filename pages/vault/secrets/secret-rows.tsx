/*
 * Draws a secret's entries as pairs of fields and keeps no copy of them: typing, adding and
 * deleting each build a new array for `onChange`, and what the parent passes back as `rows` is
 * what appears next. The state held here is the set of touched entries from `useTouched`. It
 * filters `faults`, which are looked up by row id, so a fault reaches the screen after the user
 * has changed or passed the field.
 */
import { useRef } from "react";
import { flushSync } from "react-dom";
import { Button } from "#/pages/kit/button";
import { TextInput } from "#/pages/kit/fields/text-input";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import { useTouched } from "../use-touched";
import { MaskedTextArea } from "./masked-text-area";
import { createRow, type SecretDraft, type SecretFaults } from "./secret-draft";
import styles from "./secret-rows.module.css";

type Rows = SecretDraft["rows"];

interface SecretRowsProps {
  readonly rows: Rows;
  readonly faults: SecretFaults;
  readonly disabled: boolean;
  readonly onChange: (rows: Rows) => void;
}

/** The keys of a secret with their values. An entry is judged once it was touched. */
export function SecretRows({ rows, faults, disabled, onChange }: SecretRowsProps) {
  const t = useTranslate();
  const list = useRef<HTMLDivElement>(null);
  const { touch, leave, faultOf } = useTouched();
  // Swaps the row with this id for a changed copy and keeps the other row objects as they are.
  // Rows are matched by id because keys can be empty or repeated while the user types.
  const change = (id: number, changes: Partial<Rows[number]>) =>
    onChange(rows.map((row) => (row.id === id ? { ...row, ...changes } : row)));

  function add(): void {
    // The new row must be in the DOM before the next lines run. Without the flush React could
    // render it later, so `scrollHeight` would lack its height and `:last-child` would be the row
    // before it.
    flushSync(() => onChange([...rows, createRow()]));
    list.current!.scrollTo({ top: list.current!.scrollHeight, behavior: "smooth" });
    // `preventScroll` keeps the browser from jumping to the field, which would disturb the smooth
    // scroll just begun.
    list.current!.querySelector<HTMLElement>(":scope > :last-child input")?.focus({ preventScroll: true });
  }

  return (
    <div className={styles.rows}>
      {rows.length > 0 && (
        <div className={styles.names} aria-hidden>
          <span>{t("vault.key")}</span>
          <span>{t("vault.value")}</span>
        </div>
      )}
      <div ref={list} className={styles.list}>
        {rows.map(({ id, key, value }) => {
          // One set of touched marks serves both fields, so the prefix keeps them apart: row 3 has
          // `key 3` and `value 3`.
          const entry = { key: `key ${id}`, value: `value ${id}` };
          const keyFault = faultOf(entry.key, faults.keys.get(id));
          const valueFault = faultOf(entry.value, faults.values.get(id));
          return (
            <div key={id} className={styles.row}>
              <TextInput
                aria-label={t("vault.key")}
                aria-invalid={!!keyFault || undefined}
                placeholder={t("vault.key")}
                value={key}
                disabled={disabled}
                spellCheck={false}
                onChange={(text) => {
                  touch(entry.key);
                  change(id, { key: text });
                }}
                onBlur={leave(entry.key)}
              />
              <MaskedTextArea
                label={t("vault.value")}
                isWrong={!!valueFault}
                value={value}
                disabled={disabled}
                onChange={(text) => {
                  touch(entry.key); // who has passed it by learns why nothing can be saved
                  change(id, { value: text });
                }}
                onBlur={leave(entry.value)}
              />
              <IconButton
                label={`${t("vault.delete")} ${key}`.trim()}
                icon="i-hugeicons:delete-02"
                tooltip={false}
                disabled={disabled}
                onClick={() => onChange(rows.filter((row) => row.id !== id))}
              />
              {(keyFault ?? valueFault) && (
                <p role="alert" className={styles.fault}>
                  {keyFault ?? valueFault}
                </p>
              )}
            </div>
          );
        })}
      </div>
      <Button variant="quiet" icon="i-hugeicons:add-01" disabled={disabled} onClick={add}>
        {t("vault.add-secret")}
      </Button>
    </div>
  );
}
