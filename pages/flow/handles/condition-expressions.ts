import { derive, type Readable, type Writable } from "#/base/cell";
import { deriveChildren } from "#/base/derive-children";
import { equalData } from "#/base/equality";
import type { ConditionExpression } from "../model/condition";
import type { InputHandleDef } from "../model/handle-definition";
import { fitExpression, newExpression } from "./condition-operators";

/** What one expression asks, and the input that it asks about. */
export interface ConditionExpressionRow {
  readonly index: number;
  readonly expression$: Readable<ConditionExpression>;
  /** Nothing once the node has no such input. */
  readonly input$: Readable<InputHandleDef | undefined>;
  /** Changes some of it. The rest is brought in line. */
  change(change: Partial<ConditionExpression>): void;
}

/** The expressions of one case, over the cells of its node. */
export class ConditionExpressions {
  readonly rows$: Readable<readonly ConditionExpressionRow[]>;
  readonly inputs$: Readable<readonly InputHandleDef[]>;

  readonly #expressions$: Writable<readonly ConditionExpression[] | undefined>;

  constructor(
    expressions$: Writable<readonly ConditionExpression[] | undefined>,
    inputs$: Readable<readonly InputHandleDef[]>,
  ) {
    this.#expressions$ = expressions$;
    this.inputs$ = inputs$;
    this.rows$ = deriveChildren(
      () => Array(expressions$.value?.length ?? 0).keys(),
      (index) => this.#row(index),
    );
  }

  /** Adds a copy of an expression after it, or a first one. */
  add(after = 0): void {
    const expressions = this.#expressions$.peek() ?? [];
    const added = expressions[after] ?? newExpression(this.inputs$.peek()[0]);
    this.#expressions$.set(expressions.toSpliced(after + 1, 0, added));
  }

  remove(index: number): void {
    const expressions = this.#expressions$.peek()?.toSpliced(index, 1);
    this.#expressions$.set(expressions?.length ? expressions : undefined);
  }

  #row(index: number): ConditionExpressionRow {
    let last = this.#expressions$.peek()![index]!;
    // Whoever still shows a row that has just been removed sees it as it was.
    const expression$ = derive(() => (last = this.#expressions$.value?.[index] ?? last), equalData);
    const inputOf = (name: string) => this.inputs$.peek().find(({ handle }) => handle === name);
    return {
      index,
      expression$,
      input$: derive(
        () => this.inputs$.value.find(({ handle }) => handle === expression$.value.input_handle),
        equalData,
      ),
      change: (change) => {
        const next = { ...expression$.peek(), ...change };
        const fitting = "value" in change ? next : fitExpression(next, inputOf(next.input_handle));
        this.#expressions$.set(this.#expressions$.peek()?.with(index, fitting));
      },
    };
  }
}
