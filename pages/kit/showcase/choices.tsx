import { useState } from "react";
import { EmptyState } from "../empty-state";
import { Choice } from "../fields/choice";
import { Tabs } from "../tabs";
import styles from "./showcase-page.module.css";
import { Specimen } from "./specimen";

const sizes = [
  { value: "small", label: "Small" },
  { value: "large", label: "Large", icon: "i-hugeicons:sun-03" },
  { value: "huge", label: "Huge", disabled: true },
];
const parts = [
  { value: "runs", label: "Runs" },
  { value: "secrets", label: "Secrets" },
  { value: "members", label: "Members" },
];

export function Choices() {
  const [size, setSize] = useState("small");
  const [part, setPart] = useState("runs");
  return (
    <>
      <Specimen title="One of a few things">
        <Choice aria-label="Size" value={size} options={sizes} onChange={setSize} />
        <Choice aria-label="Size" value="small" options={sizes} disabled onChange={() => {}} />
      </Specimen>
      <Specimen title="Tabs">
        <Tabs className={styles.list} label="Flow" value={part} tabs={parts} onChange={setPart}>
          <EmptyState title={`No ${part} yet`} />
        </Tabs>
      </Specimen>
    </>
  );
}
