import { useState } from "react";
import { cell } from "#/base/cell";
import { ExpressionsEditor } from "#/pages/designer/handles/conditions/expressions-editor";
import { ConditionExpressions } from "#/pages/designer/handles/model/condition-expressions";
import type { ConditionExpression } from "#/pages/flow/model/condition";
import { Specimen } from "#/pages/kit/showcase/specimen";
import styles from "./value-specimens.module.css";

const inputs = [
  { handle: "city", json_schema: { type: "string" }, nullable: true },
  { handle: "days", json_schema: { type: "number" } },
  { handle: "isWarm", json_schema: { type: "boolean" } },
  { handle: "place", json_schema: { type: "object" } },
  { handle: "tags", json_schema: { type: "array" } },
  { handle: "anything" },
];

const expressions: readonly ConditionExpression[] = [
  { input_handle: "city", operator: "starts with", value: "Hang" },
  { input_handle: "city", operator: "is not null" },
  { input_handle: "days", operator: ">=", value: 3 },
  { input_handle: "days", operator: "<", value: "7" },
  { input_handle: "isWarm", operator: "==", value: true },
  { input_handle: "place", operator: "has key", value: "street" },
  { input_handle: "tags", operator: "contains" },
  { input_handle: "anything", operator: "==", value: 12 },
  { input_handle: "isWarm", operator: "<", value: 1 },
  { input_handle: "gone", operator: "==", value: "x" },
];

/** The expressions of a condition's cases: of every type, of a wrong one, and without their input. */
export function ConditionSpecimens() {
  const [list] = useState(
    () => new ConditionExpressions(cell<typeof expressions | undefined>(expressions), cell(inputs)),
  );
  const [none] = useState(
    () => new ConditionExpressions(cell<typeof expressions | undefined>(undefined), cell(inputs)),
  );
  return (
    <Specimen title="Expressions of a condition">
      <div className={styles.card}>
        <ExpressionsEditor expressions={list} disabled={false} />
      </div>
      <div className={styles.card}>
        <ExpressionsEditor expressions={list} disabled />
      </div>
      <div className={styles.card}>
        <ExpressionsEditor expressions={none} disabled={false} />
      </div>
    </Specimen>
  );
}
