import { useState } from "react";
import { Choice } from "../choice";
import { Switch } from "../switch";
import { Specimen } from "./specimen";

export function Choices() {
  const [size, setSize] = useState<"small" | "large">("small");
  return (
    <Specimen title="Choices">
      <Switch aria-label="On" defaultChecked />
      <Switch aria-label="Off" />
      <Switch aria-label="Disabled" disabled />
      <Choice
        label="Size"
        value={size}
        options={[
          { value: "small", label: "Small" },
          { value: "large", label: "Large", icon: "i-hugeicons:sun-03" },
        ]}
        onChange={setSize}
      />
    </Specimen>
  );
}
