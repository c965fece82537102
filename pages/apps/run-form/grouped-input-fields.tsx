import type { ReactNode } from "react";
import type { InputHandleDef } from "#/pages/flow/model/handle-definition";
import { InSteps } from "#/pages/kit/in-steps";
import { groupInputHandleDefs } from "./group-input-handle-defs";
import type { InputFaults } from "./input-fault";
import type { RunnableBlock } from "./input-values";
import styles from "./block-run-form.module.css";

interface GroupedInputFieldsProps {
  readonly inputHandleDefs: RunnableBlock["inputHandleDefs"];
  readonly renderInput: (def: InputHandleDef) => ReactNode;
  readonly errorFields: InputFaults;
  readonly groupLabel: (group: string) => string;
}

/** Lays inputs out under their headings. Those of a folded group keep their values, and are checked with the others. */
export function GroupedInputFields(props: GroupedInputFieldsProps) {
  const { inputHandleDefs, renderInput, errorFields, groupLabel } = props;
  const { ungrouped, groups } = groupInputHandleDefs(inputHandleDefs);
  return (
    <>
      <InSteps items={ungrouped} draw={renderInput} lines={4} />
      {groups.map(({ group, defaultCollapsed, handleDefs }, index) => {
        const hasFault = handleDefs.some(({ handle }) => errorFields.has(handle));
        return (
          <details
            key={index} // two groups may have the same name
            className={styles.group}
            open={!defaultCollapsed}
          >
            <summary data-wrong={hasFault || undefined}>
              {groupLabel(group)}
              {hasFault && <i className="i-hugeicons:alert-02" aria-hidden />}
            </summary>
            <div className={styles.inputs}>
              <InSteps items={handleDefs} draw={renderInput} lines={4} />
            </div>
          </details>
        );
      })}
    </>
  );
}
