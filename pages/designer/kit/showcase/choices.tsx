/*
 * Shows the designer's buttons, choices and marks side by side for the showcase. Choices lays out
 * three specimens, and two of them draw the same Controls, once inside Looks and once disabled.
 * Controls keeps what is chosen in its own state, so the specimens don't influence each other and
 * the widgets answer as they would in a form.
 */
import { useState } from "react";
import { Looks } from "#/pages/kit/showcase/looks";
import { Specimen } from "#/pages/kit/showcase/specimen";
import { DesignerButton } from "../designer-button";
import { DesignerCheckbox } from "../designer-checkbox";
import { DesignerLabel } from "../designer-label";
import { DesignerMultiSelect, DesignerSelect } from "../designer-select";
import { ErrorCircle } from "../error-circle";
import { NullValue } from "../null-value";
import { ToggleSwitch } from "../toggle-switch";
import styles from "./showcase.module.css";

/**
 * Serves both selects. Plain options stand around one group, so the menu shows single entries as
 * well as a submenu, "Paths".
 */
const kinds = [
  { value: "string", label: "String", icon: "i-clarity:block-quote-line" },
  { value: "number", label: "Number", icon: "i-mdi:numeric" },
  {
    label: "Paths",
    icon: "i-lets-icons:folder-file",
    options: [
      { value: "file", label: "File", icon: "i-lets-icons:file" },
      { value: "dir", label: "Directory", icon: "i-lets-icons:folder" },
    ],
  },
  { value: "boolean", label: "Boolean", icon: "i-carbon:boolean" },
  { value: "color", label: "Color", icon: "i-codicon:symbol-color" },
  { value: "date", label: "Date", icon: "i-mdi:calendar-month-outline" },
];

export function Choices() {
  return (
    <>
      <Specimen title="Buttons and choices">
        <Looks>
          <Controls />
        </Looks>
      </Specimen>
      <Specimen title="Disabled">
        <Controls disabled />
      </Specimen>
      <Specimen title="Marks">
        <DesignerLabel title="What it is called" help="People see it on the node">
          Label
        </DesignerLabel>
        <NullValue />
        <ErrorCircle message="The block was not found" />
      </Specimen>
    </>
  );
}

/**
 * The type of disabled follows from its default, a boolean. It goes to every widget below, so that
 * one flag shows the whole set disabled.
 */
function Controls({ disabled = false }) {
  // Undefined stands for no choice. Clearing the select sets it, which shows how the select looks
  // without a value.
  const [kind, setKind] = useState<string | undefined>("string");
  // "file" and "dir" come from the group and "date" from outside it, so the choice reaches across
  // both kinds of entries.
  const [several, setSeveral] = useState<readonly string[]>(["file", "dir", "date"]);
  // Shared by both checkboxes and the switch: turning one of them turns all three, and clearing
  // the switch turns them off.
  const [isOn, setOn] = useState(true);
  // The counts 3 and 1000 show a button with a short number and with a long one. Clearing the
  // outline button does nothing, since its count is fixed.
  return (
    <div className={styles.controls}>
      <DesignerButton disabled={disabled} title="What the button does">
        Button
      </DesignerButton>
      <DesignerButton disabled={disabled} variant="outline" dropDown count={3} onClear={() => {}}>
        Outline
      </DesignerButton>
      <DesignerButton disabled={disabled} variant="danger" count={1000}>
        Danger
      </DesignerButton>
      <DesignerCheckbox
        disabled={disabled}
        checked={isOn}
        onChange={setOn}
        label={{ true: "Spawned", false: "Shared" }}
      />
      <DesignerCheckbox compact disabled={disabled} checked={isOn} onChange={setOn} label="Nullable" />
      <ToggleSwitch
        disabled={disabled}
        checked={isOn}
        onChange={setOn}
        label={{ true: "True", false: "False" }}
        onClear={() => setOn(false)}
      />
      <DesignerSelect
        aria-label="Type"
        disabled={disabled}
        options={kinds}
        value={kind}
        onChange={setKind}
        onClear={() => setKind(undefined)}
        labelInMenu="The type of the value"
      />
      <DesignerMultiSelect
        aria-label="Types"
        disabled={disabled}
        options={kinds}
        value={several}
        onChange={setSeveral}
      />
    </div>
  );
}
