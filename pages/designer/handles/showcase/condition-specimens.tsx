/*
 * Shows a condition's cases twice, for an author and for a guest. Each view makes its own store
 * from the same definitions, so a change in one doesn't reach the other, and disposes of it on
 * unmounting.
 */
import { useEffect, useState } from "react";
import { ConditionSection } from "#/pages/designer/handles/conditions/condition-section";
import type { ConditionExpression } from "#/pages/flow/model/condition";
import type { HandleRole } from "#/pages/flow/model/handle-list";
import { Specimen } from "#/pages/kit/showcase/specimen";
import { pretendConditions } from "./pretend-section";
import styles from "./node.module.css";

/** Of every type, and with what can be wrong: an operand of another type, an operator that isn't allowed, no input. */
const expressions: readonly ConditionExpression[] = [
  { input_handle: "city", operator: "starts with", value: "Hang" },
  { input_handle: "city", operator: "is not null" },
  { input_handle: "days", operator: ">=", value: 3 },
  { input_handle: "isWarm", operator: "==", value: true },
  { input_handle: "place", operator: "has key", value: "street" },
  { input_handle: "tags", operator: "contains" },
  { input_handle: "anything", operator: "==", value: 12 },
  { input_handle: "days", operator: "<", value: "7" },
  { input_handle: "isWarm", operator: "<", value: 1 },
  { input_handle: "gone", operator: "==", value: "x" },
];

/**
 * The first case holds the whole list above; the second has no expressions and shows how an empty
 * case looks.
 */
const cases = [{ handle: "holiday", expressions }, { handle: "work" }];

export function ConditionSpecimens() {
  return (
    <Specimen title="Cases of a condition, for who can change them, and for who can only look">
      <Cases role="author" />
      <Cases role="guest" />
    </Specimen>
  );
}

function Cases({ role }: { readonly role: HandleRole }) {
  // The initializer runs once per mount, so edits outlive rerenders. A later change of role would
  // not reach the store.
  const [list] = useState(() => pretendConditions(role, cases));
  // The store is made outside React's care, so it has to be disposed of by hand.
  useEffect(() => () => list.dispose(), [list]);
  return (
    <div className={styles.node}>
      <ConditionSection list={list} />
    </div>
  );
}
