/*
 * Lets people write any value as JSON, and hands on what `readJson` makes of the text at each
 * change, not only once it is complete.
 */
import { useState } from "react";
import { equalData } from "#/base/equality";
import { useTranslate } from "#/pages/kit/use-translate";
import { LongTextArea } from "#/pages/preview/code/long-text-area";
import type { InputEntryProps } from "./input-entry";
import { readJson, UnreadableJson } from "./unreadable-json";
import styles from "./input-field.module.css";

/** Any value, as people write it down. Their own way to write it stays. */
export function JsonEntry({ value, onChange }: InputEntryProps) {
  const t = useTranslate();
  // The last typed text with the value it was read as. While the outer value equals that one, the
  // text stays as typed, so `{"a":1}` isn't spread over three lines under the cursor. Once the
  // value changes from elsewhere, the formatted one replaces it.
  const [typed, setTyped] = useState<{ readonly text: string; readonly value: unknown }>();
  return (
    <LongTextArea
      rows={4}
      spellCheck={false}
      className={styles.code}
      placeholder={t("applets.runtimeInputs.jsonPlaceholder")}
      value={typed && equalData(typed.value, value) ? typed.text : textOfJson(value)}
      onChange={(text) => {
        const next = readJson(text);
        setTyped({ text, value: next });
        onChange(next);
      }}
    />
  );
}

function textOfJson(value: unknown): string {
  if (value instanceof UnreadableJson) return value.text;
  return value == null ? "" : JSON.stringify(value, null, 2);
}
