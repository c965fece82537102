/*
 * Shows a sample message as running text with inputs and selects at its open places. It is
 * controlled: a change goes out through `onFill` with the slot's index, and the new value comes
 * back in `slots`. Key presses in an input go to `sendOnEnter`, and the pencil calls `onRelease`.
 */
import type { RefObject } from "react";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import { sendOnEnter } from "./send-on-enter";
import type { Slot } from "./slot-template";
import styles from "./slot-form.module.css";

/** Nobody looks through more in one place, nor in all places together, and the page would wait for them. */
const mostOptions = 1000;
const mostInAll = 10_000;

interface SlotFormProps {
  readonly slots: readonly Slot[];
  /**
   * `index` counts all the slots, text pieces included.
   */
  readonly onFill: (index: number, value: string) => void;
  /** Gets the place in which the cursor was last. */
  readonly lastField: RefObject<HTMLInputElement | null>;
  /** The user wants to write the whole message. */
  readonly onRelease: () => void;
  readonly onSend: () => void;
}

/** An agent's sample message, whose open places one fills in. */
export function SlotForm({ slots, onFill, lastField, onRelease, onSend }: SlotFormProps) {
  const t = useTranslate();
  // Text pieces count in the division, too: 5 slots allow 1000 options each, 40 allow 250.
  const mostInEach = Math.min(mostOptions, mostInAll / slots.length);
  // It is -1 when there are only words, and then nothing takes the focus.
  const first = slots.findIndex(({ kind }) => kind !== "text");
  return (
    <div className={styles.form}>
      <p className={styles.message}>
        {slots.map((slot, index) => {
          // Keyed by position, since a key made from the value would change with each letter and
          // cost the input its focus.
          if (slot.kind === "text") return <span key={index}>{slot.value}</span>;
          const field = {
            className: styles.slot,
            autoFocus: index === first,
            "aria-label": slot.placeholder,
            value: slot.value,
            onChange: (event: { currentTarget: { value: string } }) =>
              onFill(index, event.currentTarget.value),
          };
          const options = slot.kind === "input" ? [] : slot.options.slice(0, mostInEach);
          // A value that isn't among the options shown, say because it is empty or was cut off,
          // gets an option of its own; without it the select would show another choice than the
          // message holds.
          return slot.kind === "input" ? (
            <input
              key={index}
              {...field}
              data-slot={index}
              placeholder={slot.placeholder}
              onFocus={(event) => void (lastField.current = event.currentTarget)}
              onKeyDown={(event) => sendOnEnter(event, onSend)}
            />
          ) : (
            <select key={index} {...field}>
              {!options.includes(slot.value) && (
                <option value={slot.value}>{slot.value || slot.placeholder}</option>
              )}
              {options.map((option) => (
                <option key={option}>{option}</option>
              ))}
            </select>
          );
        })}
      </p>
      <IconButton label={t("chat.edit")} icon="i-hugeicons:pencil-edit-01" onClick={onRelease} />
    </div>
  );
}
