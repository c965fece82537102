/*
 * Edits the value that an input is compared with. The input and the operator decide together which
 * editor fits; where they leave the type open, people choose it themselves. A value of another
 * type than the one demanded isn't put into an editor that can't hold it, but shown on a button
 * that converts it. Each change ends in `row.change`, which gets the new value alone.
 */
import type { MouseEvent } from "react";
import { kindOptions } from "#/pages/designer/handles/kind-options";
import { BooleanEntry } from "#/pages/designer/handles/values/boolean-entry";
import { goOnEditing } from "#/pages/designer/handles/values/go-on-editing";
import { KindButton } from "#/pages/designer/handles/values/kind-button";
import { NumberEntry } from "#/pages/designer/handles/values/number-entry";
import { valueText } from "#/pages/designer/handles/values/value-text";
import { DesignerButton } from "#/pages/designer/kit/designer-button";
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { NullValue } from "#/pages/designer/kit/null-value";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { ConditionExpressionRow } from "#/pages/flow/handles/condition-expressions";
import {
  convertOperand,
  type OperandType,
  operandEditorOf,
  operandTypeOf,
} from "#/pages/flow/handles/condition-operators";
import { valueTypeOf } from "#/pages/flow/handles/handle-error";
import type { WidgetKind } from "#/pages/flow/model/widget-kind";
import { useValue } from "#/pages/kit/use-value";
import widget from "#/pages/designer/handles/values/value-widget.module.css";

interface OperandEditorProps {
  readonly row: ConditionExpressionRow;
  readonly disabled: boolean;
}

/** What an input is compared with. */
export function OperandEditor({ row, disabled }: OperandEditorProps) {
  const { input_handle: label, operator, value } = useValue(row.expression$);
  const input = useValue(row.input$);
  const type = operandEditorOf(input, operator);
  const operand = { label, value, disabled, onChange: (next: unknown) => row.change({ value: next }) };
  const demanded = operandTypeOf(input, operator);
  // With a number demanded, the text "5" counts as other and appears on the converting button. A
  // value of null or undefined doesn't: it has nothing to convert, so the ordinary editor opens.
  // Where no type is demanded, no value is other.
  const isOther = demanded && value != null && valueTypeOf(value) !== demanded;
  return (
    <div className={widget.place}>
      {isOther ? <OtherOperand type={demanded} {...operand} /> : drawOperand(type, operand)}
    </div>
  );
}

interface OperandProps {
  readonly label: string;
  readonly value: unknown;
  readonly disabled: boolean;
  readonly onChange: (value: unknown) => void;
}

/**
 * "choice" leads to `ChosenOperand`, which calls back here with the type it found. That is one of
 * `choices`, never "choice" itself, so the recursion ends after one step.
 */
function drawOperand(type: ReturnType<typeof operandEditorOf>, operand: OperandProps) {
  switch (type) {
    case "string":
      return <TextOperand {...operand} />;
    case "number":
      return <NumberEntry aria-label={operand.label} {...operand} />;
    case "boolean":
      return <BooleanEntry {...operand} />;
    case "null":
      // Nothing can be entered here, so the operand isn't passed on.
      return <NullValue />;
    case "choice":
      return <ChosenOperand {...operand} />;
  }
}

function TextOperand({ label, value, disabled, onChange }: OperandProps) {
  return (
    <DesignerInput
      aria-label={label}
      value={valueText(value)}
      onChange={onChange}
      readOnly={disabled}
      quiet={disabled}
    />
  );
}

/**
 * Typed as widget kinds so that `includes` accepts any kind, while `satisfies` makes sure that
 * each entry is an operand type too. The casts below rest on this.
 */
const choices: readonly WidgetKind[] = ["string", "number", "boolean"] satisfies OperandType[];

/** People say what the operand is: the input doesn't tell. */
function ChosenOperand(operand: OperandProps) {
  const { value, disabled, onChange } = operand;
  const words = useDesignerTexts();
  // The type isn't stored but read from the value: `true` gives "boolean". A list matches none of
  // the choices, so only the button to choose a kind is drawn, and no editor beside it.
  const type = choices.find((choice) => choice === valueTypeOf(value)) as OperandType | undefined;
  return (
    <>
      <KindButton
        label={operand.label}
        kind={type}
        options={kindOptions(words, (kind) => choices.includes(kind))}
        onChoose={(kind) => onChange(convertOperand(value, kind as OperandType))}
        disabled={disabled}
        showsError
      />
      {type && drawOperand(type, operand)}
    </>
  );
}

/** An operand of another type than the expression needs. A click converts it. */
function OtherOperand({
  label,
  value,
  disabled,
  onChange,
  type,
}: OperandProps & { readonly type: OperandType }) {
  const words = useDesignerTexts();
  // The value is converted first. Then `goOnEditing` gets the clicked button, which gives way to
  // an ordinary editor once the new value has the demanded type.
  const convert = ({ currentTarget }: MouseEvent<HTMLElement>) => {
    onChange(convertOperand(value, type));
    goOnEditing(currentTarget);
  };
  return (
    <DesignerButton
      variant="danger"
      aria-label={`${label}: ${valueText(value)}`}
      title={words("inputHandleEditor.typeError", { expected: type })}
      titlePlacement="bottom"
      disabled={disabled}
      onClick={convert}
    >
      {valueText(value)}
    </DesignerButton>
  );
}
