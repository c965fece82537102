import type { ReactNode } from "react";
import { canEditSchema, type HandleContext } from "#/pages/flow/handles/handle-context";
import type { ShownValue } from "#/pages/flow/handles/shown-value";
import type { ValueWidgetStore } from "#/pages/flow/handles/value-widget-store";
import { useValue } from "#/pages/kit/use-value";

/** What an editor shows of its position, and how it changes it. */
export interface ValueEditorProps extends Pick<ShownValue, "kind" | "schema" | "value" | "isNullable"> {
  /** What the value is called, for screen readers. */
  readonly label: string;
  readonly store: ValueWidgetStore;
  /** It stands behind the choice of one of several types. */
  readonly isOption?: boolean;
  readonly disabled: boolean;
  readonly write: (value: unknown) => void;
  readonly onClear: (() => void) | undefined;
}

export type ValueEditor = (props: ValueEditorProps) => ReactNode;

export function useCanEditSchema(context: HandleContext): boolean {
  useValue(context.isRestricted$);
  return canEditSchema(context);
}
