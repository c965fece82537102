/*
 * Edits the expressions of one condition case, a row for each: an input, an operator and, where
 * the operator takes one, an operand. Rows read their expression from cells and write back through
 * `row.change`, passing just the part that changed, while adding and removing go through the
 * shared `expressions`. What the input allows decides which operators can be chosen.
 */
import type { DesignerTranslate } from "#/pages/designer/core/designer-texts";
import { AddRow } from "#/pages/designer/handles/add-row";
import { FirstRows } from "#/pages/designer/handles/rows/first-rows";
import { DesignerSelect } from "#/pages/designer/kit/designer-select";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { addAction, removeAction } from "#/pages/designer/kit/row-actions";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type {
  ConditionExpressionRow,
  ConditionExpressions,
} from "#/pages/flow/handles/condition-expressions";
import { operatorsFor, takesOperand } from "#/pages/flow/handles/condition-operators";
import { type ConditionOperator, conditionOperators } from "#/pages/flow/model/condition";
import { widgetKindOf, widgetKinds } from "#/pages/flow/model/widget-kind";
import { useValue } from "#/pages/kit/use-value";
import { OperandEditor } from "./operand-editor";

interface ExpressionsEditorProps {
  readonly expressions: ConditionExpressions;
  readonly disabled: boolean;
}

/** What a case asks of the node's inputs: rows below that of the case. */
export function ExpressionsEditor({ expressions, disabled }: ExpressionsEditorProps) {
  const words = useDesignerTexts();
  const rows = useValue(expressions.rows$);
  // `isLast` is measured against the whole list: of three rows, 0 and 1 get the level "|" and 2
  // gets the blank one.
  const drawRow = (row: ConditionExpressionRow, index: number) => (
    <ExpressionRow
      key={row.index}
      row={row}
      isLast={index === rows.length - 1}
      expressions={expressions}
      disabled={disabled}
    />
  );
  // An empty list shows a single row to add from. When disabled it stays visible, but without a
  // handler its button can't be pressed.
  if (rows.length > 0) return <FirstRows items={rows} draw={drawRow} />;
  return (
    <AddRow
      level=" "
      label={words("condition.addCondition")}
      onAdd={disabled ? undefined : () => expressions.add()}
    />
  );
}

interface ExpressionRowProps extends ExpressionsEditorProps {
  readonly row: ConditionExpressionRow;
  readonly isLast: boolean;
}

/**
 * An expression can outlive what it was written for: its input may be gone, or may no longer allow
 * the operator. Such parts are kept and marked as danger, so that people see them and can choose
 * others.
 */
function ExpressionRow({ row, isLast, expressions, disabled }: ExpressionRowProps) {
  const words = useDesignerTexts();
  const inputs = useValue(expressions.inputs$);
  const input = useValue(row.input$);
  const { input_handle: name, operator } = useValue(row.expression$);
  // The menu offers these plus the current operator. With `a` and `b` allowed and `c` set, it
  // lists all three in the order of `conditionOperators`, with `c` disabled and marked as danger.
  // If `c` were left out, the select would have no option for its own value.
  const operators = operatorsFor(input);
  return (
    <HandleRow
      level={isLast ? " " : "|"}
      isLast={isLast}
      name={
        <DesignerSelect
          aria-label={words("handleEditor.inputHandle")}
          options={inputs.map(({ handle, json_schema }) => ({
            value: handle,
            label: handle,
            icon: widgetKinds[widgetKindOf(json_schema)].icon,
          }))}
          value={name}
          danger={!input}
          disabled={disabled}
          onChange={(next) => row.change({ input_handle: next })}
        />
      }
      value={
        <>
          <DesignerSelect
            aria-label={words("condition.handleOperatorTitle")}
            options={conditionOperators
              .filter((each) => each === operator || operators.includes(each))
              .map((each) => ({
                value: each,
                label: operatorLabel(words, each),
                disabled: !operators.includes(each),
              }))}
            value={operator}
            danger={!operators.includes(operator)}
            disabled={disabled}
            onChange={(next) => row.change({ operator: next })}
          />
          {takesOperand(operator) && <OperandEditor row={row} disabled={disabled} />}
        </>
      }
      actions={[
        addAction(words("condition.addCondition"), !disabled, () => expressions.add(row.index)),
        removeAction(words("condition.deleteCondition"), !disabled, () => expressions.remove(row.index)),
      ]}
    />
  );
}

/**
 * Text keys have underscores where operators have spaces: `x y` is looked up as
 * `condition.operator.x_y`. The cast names one known key just to satisfy the type, so a new
 * operator without a text isn't noticed by the type check.
 */
function operatorLabel(words: DesignerTranslate, operator: ConditionOperator): string {
  return words(`condition.operator.${operator.replaceAll(" ", "_") as "contains"}`);
}
