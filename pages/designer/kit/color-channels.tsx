/*
 * Edits a colour through three sliders, for red, green and blue or for hue, saturation and value.
 * Each move writes a whole six-digit code. `value` must be a code that `readHex` accepts.
 */
import { useState } from "react";
import { fromHsv, type Hsv, readHex, toHsv, writeHex } from "./color";
import { RangeInput } from "./range-input";

interface ColorChannelsProps {
  readonly type: "RGB" | "HSV";
  /** A code. */
  readonly value: string;
  readonly onChange: (code: string) => void;
}

/** A colour by its parts. */
export function ColorChannels({ type, value, onChange }: ColorChannelsProps) {
  const { rgb } = readHex(value)!;
  // A grey has no hue of its own, and keeps the one that was chosen.
  const [chosen, setChosen] = useState<Hsv>([0, 0, 0]);
  if (type === "RGB") {
    return ["R", "G", "B"].map((label, place) => (
      <RangeInput
        key={label}
        label={label}
        value={rgb[place]!}
        max={255}
        step={1}
        onChange={(part) => onChange(writeHex(rgb.with(place, part)))}
      />
    ));
  }
  // The chosen parts stay as long as they still write the same code. [200, 0, 0.5] writes #808080,
  // from which `toHsv` would read hue 0, so the slider would jump back from 200.
  const hsv = writeHex(fromHsv(chosen)) === writeHex(rgb) ? chosen : toHsv(rgb);
  return ["H", "S", "V"].map((label, place) => (
    <RangeInput
      key={label}
      label={label}
      value={hsv[place]!}
      max={place === 0 ? 359 : 1}
      step={place === 0 ? 1 : 0.01}
      onChange={(part) => {
        const next = hsv.with(place, part);
        setChosen(next);
        onChange(writeHex(fromHsv(next)));
      }}
    />
  ));
}
