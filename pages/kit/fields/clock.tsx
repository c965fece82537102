/*
 * Shows a time as three listboxes and reports each change as a new `Date`. `Clock` builds the
 * columns from `units`, and a `Column` knows only numbers from 0 to below its count; `Clock` turns
 * them into a time. The chosen time lives with the caller: a key or click goes up through
 * `onChange` and comes back as `value`, which then scrolls the column. A column itself remembers
 * only the digits being typed.
 */
import { type KeyboardEvent, useId, useLayoutEffect, useRef } from "react";
import kitWords from "#/texts/source/tables/kit";
import { tableTranslate } from "#/texts/table-translate";
import { useLanguage } from "../use-translate";
import styles from "./clock.module.css";

/**
 * `write` names the setter of `Date` that belongs to `read`; both work in local time.
 */
const units = [
  { name: "hours", count: 24, read: (time: Date) => time.getHours(), write: "setHours" },
  { name: "minutes", count: 60, read: (time: Date) => time.getMinutes(), write: "setMinutes" },
  { name: "seconds", count: 60, read: (time: Date) => time.getSeconds(), write: "setSeconds" },
] as const;

interface ClockProps {
  readonly value: Date | undefined;
  readonly onChange: (time: Date) => void;
  /** The user has finished, with Enter. */
  readonly onDone: () => void;
}

/** The hours, minutes and seconds of a day, each in a column. The arrows lead through them, and digits choose. */
export function Clock({ value, onChange, onDone }: ClockProps) {
  const words = tableTranslate(kitWords, useLanguage());
  return (
    <div className={styles.clock}>
      {units.map(({ name, count, read, write }) => (
        <Column
          key={name}
          label={words(name)}
          count={count}
          value={value && read(value)}
          onChange={(number) => {
            // The setter changes the date in place, so it gets a copy and the caller's value stays
            // as it was. Without a value the time starts from today's midnight: choosing 8 hours
            // gives 08:00:00.
            const time = value ? new Date(value) : new Date(new Date().setHours(0, 0, 0, 0));
            time[write](number);
            onChange(time);
          }}
          onDone={onDone}
        />
      ))}
    </div>
  );
}

interface ColumnProps {
  readonly label: string;
  readonly count: number;
  readonly value: number | undefined;
  readonly onChange: (number: number) => void;
  readonly onDone: () => void;
}

function Column({ label, count, value, onChange, onDone }: ColumnProps) {
  const id = useId();
  const column = useRef<HTMLDivElement>(null);
  // A ref, since typing alone draws nothing.
  const typed = useRef("");
  // Runs before the browser paints, so that the column never shows at the old place first. With no
  // value, 0 is centred.
  useLayoutEffect(() => {
    const { children, clientHeight } = column.current!;
    const chosen = children[value ?? 0] as HTMLElement;
    column.current!.scrollTop = chosen.offsetTop - (clientHeight - chosen.offsetHeight) / 2;
  }, [value]);

  function handleKey(event: KeyboardEvent<HTMLDivElement>): void {
    const { key, currentTarget } = event;
    const isDigit = /^\d$/.test(key);
    // Any key but a digit ends the number, so after an arrow the next digit starts a new one.
    typed.current = isDigit ? typeDigit(typed.current, key, count) : "";
    // Each digit chooses at once: "1" and then "2" give 1 and then 12. The arrows below wrap
    // around: with nothing chosen, up leads to the last number and down to 0.
    if (isDigit) onChange(Number(typed.current));
    else if (key === "ArrowUp") onChange(((value ?? 0) + count - 1) % count);
    else if (key === "ArrowDown") onChange(((value ?? -1) + 1) % count);
    else if (key === "ArrowLeft") (currentTarget.previousElementSibling as HTMLElement | null)?.focus();
    else if (key === "ArrowRight") (currentTarget.nextElementSibling as HTMLElement | null)?.focus();
    else if (key === "Enter") onDone();
    else return;
    // Reached only by keys that the column has used; others, such as Tab, have returned before.
    event.preventDefault();
  }

  return (
    <div
      ref={column}
      role="listbox"
      tabIndex={0}
      aria-label={label}
      aria-activedescendant={value === undefined ? undefined : `${id}${value}`}
      className={styles.column}
      onKeyDown={handleKey}
    >
      {Array.from({ length: count }, (_, number) => (
        <div
          key={number}
          id={`${id}${number}`}
          role="option"
          aria-selected={number === value}
          className={styles.number}
          onClick={() => onChange(number)}
        >
          {String(number).padStart(2, "0")}
        </div>
      ))}
    </div>
  );
}

/** What has been typed of a number of two digits below a limit, after another digit. One that leads too far begins anew. */
function typeDigit(typed: string, digit: string, limit: number): string {
  // A leading zero counts as a digit: "0" and "5" make "05", which is full, so a third digit
  // stands alone.
  const text = typed.length < 2 ? typed + digit : digit;
  // For hours, "2" and "5" would be 25, so only "5" remains. One digit is below either limit, 24
  // or 60.
  return Number(text) < limit ? text : digit;
}
