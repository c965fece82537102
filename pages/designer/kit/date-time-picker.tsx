import clsx from "clsx";
import { useRef, useState } from "react";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { formatDateValue } from "#/pages/flow/model/date-value";
import { Calendar, findCurrentDay } from "#/pages/kit/fields/calendar";
import controls from "#/pages/kit/fields/control.module.css";
import { Popover, PopoverContent, PopoverTrigger } from "#/pages/kit/popover";
import { useLanguage } from "#/pages/kit/use-translate";
import kitWords from "#/texts/source/tables/kit";
import { tableTranslate } from "#/texts/table-translate";
import { ClearButton } from "./clear-button";
import styles from "./date-time-picker.module.css";
import fields from "./designer-input.module.css";
import look from "./designer-theme.module.css";

interface DateTimePickerProps {
  readonly value: Date | undefined;
  readonly onChange: (date: Date) => void;
  readonly showDate: boolean;
  readonly showTime: boolean;
  readonly onClear?: (() => void) | undefined;
  readonly disabled?: boolean;
  readonly "aria-label"?: string;
}

/** A day, a time, or both. Nothing is written until the user chooses. */
export function DateTimePicker(props: DateTimePickerProps) {
  const { value, onChange, showDate, showTime, onClear, disabled = false, "aria-label": label } = props;
  const language = useLanguage();
  const words = tableTranslate(kitWords, language);
  const panel = useRef<HTMLDivElement>(null);
  const [isOpen, setOpen] = useState(false);

  const timeField = (
    <span className={controls.control}>
      <input
        type="time"
        step={1}
        className={fields.field}
        aria-label={showDate ? words("time") : label}
        disabled={disabled}
        value={value ? formatDateValue(value, "time").slice(0, 8) : ""}
        // Empty as long as a part of the time is missing.
        onChange={({ currentTarget }) =>
          currentTarget.value && onChange(withTime(value, currentTarget.value))
        }
      />
    </span>
  );
  const shown = value?.toLocaleString(language, {
    dateStyle: "medium",
    ...(showTime && { timeStyle: "medium" }),
  });
  return (
    <span className={clsx(styles.row, designerClasses.noDrag)}>
      {showDate ? (
        <Popover open={isOpen} onOpenChange={setOpen}>
          <PopoverTrigger
            className={controls.control}
            disabled={disabled}
            aria-label={label && shown ? `${label}: ${shown}` : label}
          >
            <span className={controls.value} data-placeholder={value ? undefined : ""}>
              {shown ?? words("chooseDate")}
            </span>
            <i className="i-mdi:calendar-month-outline" aria-hidden />
          </PopoverTrigger>
          <PopoverContent
            ref={panel}
            align="start"
            className={clsx(look.designer, styles.panel)}
            initialFocus={() => findCurrentDay(panel.current)}
          >
            <Calendar
              value={value && formatDateValue(value, "date")}
              onChange={(day) => {
                onChange(withDay(value, day));
                setOpen(showTime);
              }}
            />
            {showTime && timeField}
          </PopoverContent>
        </Popover>
      ) : (
        timeField
      )}
      {onClear && !disabled && <ClearButton onClear={onClear} />}
    </span>
  );
}

function withDay(date = new Date(), day: string): Date {
  return new Date(`${day}T${formatDateValue(date, "time").slice(0, 8)}`);
}

function withTime(date = new Date(), time: string): Date {
  return new Date(`${formatDateValue(date, "date")}T${time}`);
}
