/*
 * Draws a block's inputs as a run of ungrouped fields followed by one foldable section per
 * heading. The grouping is worked out on each render from the definitions and the initial values,
 * and both levels go through `InSteps`, which is told the index of the first entry with a fault.
 * The caller draws the field itself through `renderInput`, so current values and edits stay with
 * the caller.
 */
import type { ReactNode } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import type { InputHandleDef } from "#/pages/flow/model/handle-definition";
import { InSteps } from "#/pages/kit/in-steps";
import { groupInputHandleDefs } from "./group-input-handle-defs";
import type { InputFaults } from "./input-fault";
import type { InputValues, RunnableBlock } from "./input-values";
import styles from "./block-run-form.module.css";

interface GroupedInputFieldsProps {
  readonly inputHandleDefs: RunnableBlock["inputHandleDefs"];
  readonly initialValues: InputValues | undefined;
  readonly renderInput: (def: InputHandleDef) => ReactNode;
  readonly errorFields: InputFaults;
  readonly groupLabel: (group: string) => string;
}

/** How high a field is with its name and its note. */
const inputLines = 4;

/** Lays inputs out under their headings. Those of a folded group keep their values, and are checked with the others. */
export function GroupedInputFields(props: GroupedInputFieldsProps) {
  const { inputHandleDefs, initialValues, renderInput, errorFields, groupLabel } = props;
  const { ungrouped, groups } = groupInputHandleDefs(inputHandleDefs, initialValues);
  const isFaulty = ({ handle }: InputHandleDef) => errorFields.has(handle);
  // With faults on the second and fourth of five inputs `needed` is 1, and without any it is -1,
  // as `findIndex` gives it.
  const drawInputs = (defs: readonly InputHandleDef[]) => (
    <InSteps items={defs} draw={renderInput} lines={inputLines} needed={defs.findIndex(isFaulty)} />
  );
  return (
    <>
      {drawInputs(ungrouped)}
      <InSteps
        holdsLists
        items={groups}
        needed={groups.findIndex(({ handleDefs }) => handleDefs.some(isFaulty))}
        lines={2}
        draw={({ group, defaultCollapsed, handleDefs }, index) => {
          // The mark stands in the summary, which stays visible while the group is folded. `open`
          // follows `defaultCollapsed` alone, so a new fault doesn't unfold the group.
          const hasFault = handleDefs.some(isFaulty);
          return (
            <details
              key={index} // two groups may have the same name
              className={styles.group}
              open={!defaultCollapsed}
            >
              <summary data-wrong={hasFault || undefined}>
                {groupLabel(shownLine(group))}
                {hasFault && <i className="i-hugeicons:alert-02" aria-hidden />}
              </summary>
              <div className={styles.inputs}>{drawInputs(handleDefs)}</div>
            </details>
          );
        }}
      />
    </>
  );
}
