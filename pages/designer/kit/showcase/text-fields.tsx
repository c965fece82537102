/*
 * Shows text inputs in their various modes, each in a row that prints the value its owner holds.
 * Some rows store what the input reports, at every edit or only on commit, so the two can be
 * compared. The rows built from the list have fixed values and print none.
 */
import { useState } from "react";
import { renamingMessage } from "#/pages/flow/handles/name-refusal";
import { Specimen } from "#/pages/kit/showcase/specimen";
import { DesignerInput, type DesignerInputProps } from "../designer-input";
import { useDesignerTexts } from "../use-designer-texts";
import { useRenaming } from "../use-renaming";
import { ShowcaseRow } from "./showcase-row";

/**
 * Each entry is spread into an input, except for the label, which serves as the React key and the
 * accessible name and so must be unique. No entry stores a change: the empty onClear offers
 * clearing but leaves the value "Weather".
 */
const fields: readonly (DesignerInputProps & { readonly label: string })[] = [
  { label: "Empty", value: "", placeholder: "Enter a title…" },
  { label: "Can be cleared", value: "Weather", onClear() {} },
  { label: "Wrong", value: "Weather", warning: "Expect type number" },
  { label: "Plain until edited", value: "Weather", quiet: true, selects: "click" },
  { label: "For double clicks", value: "Weather", quiet: true, selects: "double" },
  { label: "Code", value: "^[a-z]+$", monospace: true },
  { label: "Read only", value: "Weather", readOnly: true },
  { label: "Disabled", value: "Weather", disabled: true },
];

export function TextFields() {
  const [text, setText] = useState("Weather");
  // Set through onCommit, unlike the text above, which onChange sets, so this output lags behind
  // the typing until the input commits.
  const [finished, setFinished] = useState("Weather");
  // Undefined until the first resize, so the output starts empty and the input gets no height from
  // here.
  const [height, setHeight] = useState<number>();
  return (
    <Specimen title="Texts, with what their owners have">
      <ShowcaseRow label="At every edit" value={text}>
        <DesignerInput aria-label="At every edit" value={text} onChange={setText} />
      </ShowcaseRow>
      <ShowcaseRow label="When finished" value={finished}>
        <DesignerInput aria-label="When finished" value={finished} onCommit={setFinished} />
      </ShowcaseRow>
      <RenamedHandle />
      {fields.map(({ label, ...field }) => (
        <ShowcaseRow key={label} label={label}>
          <DesignerInput aria-label={label} {...field} />
        </ShowcaseRow>
      ))}
      <ShowcaseRow label="Several lines" value={height}>
        <DesignerInput
          multiline
          aria-label="Several lines"
          value={"Tells the weather\nevery morning"}
          height={height}
          maxHeight={300}
          onResize={setHeight}
        />
      </ShowcaseRow>
    </Specimen>
  );
}

function RenamedHandle() {
  const words = useDesignerTexts();
  const [name, setName] = useState("city");
  // Built anew at each render, so it judges against the present name. After "city" has become
  // "town", the names handed over are "town" and "days", and "city" is no longer among them.
  const refuse = (text: string) => renamingMessage(words, "handle", text, name, [name, "days"]);
  return (
    <ShowcaseRow label="A name, beside “days”" value={name}>
      <DesignerInput
        aria-label="Name"
        selects="click"
        {...useRenaming({ name, refuse, onRename: setName })}
      />
    </ShowcaseRow>
  );
}
