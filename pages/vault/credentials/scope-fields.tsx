/*
 * Lists the OAuth scopes of a client: the fixed ones as read-only inputs, then the user's own,
 * which can be edited, removed or added to. The list lives with the caller, and each action passes
 * a whole new array to onChange. A scope's place in that array links its text, its fault and its
 * touched mark.
 */
import { Button } from "#/pages/kit/button";
import { TextInput } from "#/pages/kit/fields/text-input";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import { useTouched } from "../use-touched";
import styles from "./scope-fields.module.css";

interface ScopeFieldsProps {
  /**
   * Each scope serves as the React key of its input, so the list must hold no duplicates.
   */
  readonly fixed: readonly string[];
  readonly others: readonly string[];
  /** Of the others, by their places. */
  readonly faults: readonly (string | undefined)[];
  readonly disabled: boolean;
  /**
   * Gets the complete list without the fixed scopes. Adding a scope appends an empty text, which
   * the caller therefore has to accept.
   */
  readonly onChange: (others: readonly string[]) => void;
}

/** What the user's own client asks the service for. */
export function ScopeFields({ fixed, others, faults, disabled, onChange }: ScopeFieldsProps) {
  const t = useTranslate();
  const { touch, leave, faultOf } = useTouched();
  return (
    <div role="group" aria-label={t("vault.scope")} className={styles.scopes}>
      <span className={styles.label}>{t("vault.scope")}</span>
      <p className={styles.hint}>{t("vault.scope-prompt")}</p>
      {fixed.map((scope) => (
        <TextInput key={scope} aria-label={t("vault.scope-url")} readOnly value={scope} />
      ))}
      {others.map((scope, place) => {
        // The place is turned into text as the name for useTouched, so the third scope is "2"
        // here, in touch and in leave.
        const fault = faultOf(`${place}`, faults[place]);
        // The place is the key because the text changes with each letter, which would remount the
        // input and lose the focus, and because two new scopes are both empty.
        return (
          <div key={place} className={styles.scope}>
            <TextInput
              aria-label={t("vault.scope-url")}
              aria-invalid={!!fault || undefined}
              placeholder={t("vault.scope-url")}
              value={scope}
              disabled={disabled}
              spellCheck={false}
              onChange={(text) => {
                touch(`${place}`);
                // Copies instead of writing into the read-only prop: ["a", "b"] with "c" at place
                // 1 gives ["a", "c"].
                onChange(others.with(place, text));
              }}
              onBlur={leave(`${place}`)}
            />
            <IconButton
              label={`${t("vault.delete")} ${scope}`.trim()}
              icon="i-hugeicons:delete-02"
              tooltip={false}
              disabled={disabled}
              onClick={() => onChange(others.toSpliced(place, 1))}
            />
            {fault && (
              <p role="alert" className={styles.fault}>
                {fault}
              </p>
            )}
          </div>
        );
      })}
      <Button
        variant="quiet"
        icon="i-hugeicons:add-01"
        disabled={disabled}
        onClick={() => onChange([...others, ""])}
      >
        {t("vault.add-scope")}
      </Button>
    </div>
  );
}
