/*
 * Shows range, color and date controls, each beside the value its owner holds. Every enabled
 * control has its own state and gets it back as its value, so a change goes through the owner
 * before it is printed. Clearing a color or a date sets that state to undefined, which empties the
 * output.
 */
import { useState } from "react";
import { type ColorType, colorTypes } from "#/pages/flow/model/color-type";
import { formatDateValue } from "#/pages/flow/model/date-value";
import { Specimen } from "#/pages/kit/showcase/specimen";
import { ColorPicker } from "../color-picker";
import { DateTimePicker } from "../date-time-picker";
import { RangeInput } from "../range-input";
import { ShowcaseRow } from "./showcase-row";

/**
 * The label becomes the React key and the name of the row, so it must be unique; the two flags go
 * to the picker as they are.
 */
const dates = [
  { label: "Day", showDate: true, showTime: false },
  { label: "Day and time", showDate: true, showTime: true },
  { label: "Time", showDate: false, showTime: true },
];

export function Values() {
  const [number, setNumber] = useState(100);
  return (
    <Specimen title="Numbers, colors and dates">
      <ShowcaseRow label="Range" value={number}>
        <RangeInput label="R" max={255} step={1} value={number} onChange={setNumber} />
      </ShowcaseRow>
      <ShowcaseRow label="Disabled range">
        <RangeInput disabled label="R" max={255} step={1} value={100} onChange={() => {}} />
      </ShowcaseRow>
      {colorTypes.map((type) => (
        <Color key={type} first={type} />
      ))}
      {dates.map((kind) => (
        <Moment key={kind.label} {...kind} />
      ))}
    </Specimen>
  );
}

function Color({ first }: { readonly first: ColorType }) {
  const [type, setType] = useState(first);
  // HEX starts without a color, so that the empty picker can be seen as well; the other types
  // start with one.
  const [color, setColor] = useState<string | undefined>(first === "HEX" ? undefined : "#aabbcc");
  return (
    <ShowcaseRow label={`Color as ${first}`} value={color}>
      <ColorPicker
        aria-label={`Color as ${first}`}
        type={type}
        onTypeChange={setType}
        value={color}
        onChange={setColor}
        onClear={() => setColor(undefined)}
      />
    </ShowcaseRow>
  );
}

function Moment({ label, ...parts }: (typeof dates)[number]) {
  // Stays undefined until a date is chosen. The row tests for that before formatting, so
  // formatDateValue gets only real dates.
  const [date, setDate] = useState<Date>();
  return (
    <ShowcaseRow label={label} value={date && formatDateValue(date)}>
      <DateTimePicker
        aria-label={label}
        {...parts}
        value={date}
        onChange={setDate}
        onClear={() => setDate(undefined)}
      />
    </ShowcaseRow>
  );
}
