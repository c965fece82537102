import type { ReactNode } from "react";
import { FieldContext, useField } from "./use-field";

interface ControlGroupProps {
  readonly className?: string | undefined;
  /** Have names of their own. */
  readonly children: ReactNode;
}

/** Several controls that answer the question of one field together. */
export function ControlGroup({ className, children }: ControlGroupProps) {
  const { disabled: _, ...field } = useField();
  return (
    <div role="group" className={className} {...field}>
      <FieldContext value={undefined}>{children}</FieldContext>
    </div>
  );
}
