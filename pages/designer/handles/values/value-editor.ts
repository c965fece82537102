import type { ReactNode } from "react";
import { useValue } from "#/pages/kit/use-value";
import {
  canEditSchema,
  canEditValue,
  type HandleContext,
} from "#/pages/designer/handles/model/handle-context";
import type { ValueWidgetStore } from "#/pages/designer/handles/model/value-widget-store";
import type { JsonSchema } from "#/pages/flow/model/handle-definition";
import { type WidgetKind, widgetKindOf, widgetKinds } from "#/pages/flow/model/widget-kind";

/** Which value is edited, and as what. */
export interface ValueEditing {
  /** What the value is called, for screen readers. */
  readonly label: string;
  readonly store: ValueWidgetStore;
  /** The kind that is edited. Where anything may stand, the value itself can tell it. */
  readonly kind: WidgetKind;
  readonly isNullable: boolean;
  /** It stands behind the choice of one of several types. */
  readonly isOption?: boolean;
}

export interface ValueEditorProps extends ValueEditing {
  readonly edited: EditedValue;
}

export type ValueEditor = (props: ValueEditorProps) => ReactNode;

/** What an editor shows of its position, and how it changes it. */
type EditedValue = ReturnType<typeof useEditedValue>;

/** Only for positions that hold a value. */
export function useEditedValue({ store, kind, isNullable }: ValueEditing) {
  const value = useValue(store.value$!);
  const schema = useEditedSchema(store, kind);
  const disabled = !canEditValue(store.context);
  return {
    value,
    schema,
    disabled,
    write: (next: unknown) => store.value$!.set(next),
    onClear: disabled ? undefined : () => store.clear(isNullable),
  };
}

/** The schema that an editor goes by: the definition's, or where that leaves the kind open, the chosen one. */
function useEditedSchema(store: ValueWidgetStore, kind: WidgetKind): JsonSchema {
  const declared = useValue(store.schema$);
  const chosen = useValue(store.overrideSchema$)?.schema;
  return (
    [declared, chosen].find((schema) => schema && widgetKindOf(schema) === kind) ?? widgetKinds[kind].template
  );
}

export function useCanEditSchema(context: HandleContext): boolean {
  useValue(context.isRestricted$);
  return canEditSchema(context);
}
