import { createContext, useContext } from "react";

interface FieldState {
  readonly label: string;
  readonly controlId: string;
  readonly labelId: string;
  /** The hint or the error, if there is one. */
  readonly noteId: string | undefined;
  readonly isRequired: boolean;
  readonly isWrong: boolean;
  readonly isDisabled: boolean;
}

export const FieldContext = createContext<FieldState | undefined>(undefined);

/**
 * What a control takes over from the field that it stands in: its name, what is said about it, and its state. A button
 * that shows an entry names the element that does, so that both are read out.
 */
export function useField(entryId?: string) {
  const field = useContext(FieldContext);
  if (!field) return {};
  return {
    id: field.controlId,
    disabled: field.isDisabled,
    "aria-labelledby": entryId ? `${field.labelId} ${entryId}` : field.labelId,
    "aria-describedby": field.noteId,
    "aria-required": (!entryId && field.isRequired) || undefined,
    "aria-invalid": field.isWrong || undefined,
  };
}
