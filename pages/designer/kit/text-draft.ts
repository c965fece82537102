/** What stands in a text field, beside the value that its owner has. */
export interface TextDraft {
  /** The owner's value when the field last looked. */
  readonly value: string;
  /** What the user has typed. Without it the field shows the value. */
  readonly text?: string;
  /** The user types on, so that a value which comes late must not overwrite the text. */
  readonly isAhead?: boolean;
  /** The value from before the user typed. */
  readonly begun?: string;
}

export function typeText({ value, begun = value }: TextDraft, text: string): TextDraft {
  return { value, text, isAhead: true, begun };
}

/** The owner has another value now: an answer to what was typed, or a change from elsewhere. */
export function followValue(draft: TextDraft, value: string): TextDraft {
  if (draft.isAhead && draft.text !== value) return { ...draft, value };
  return { value, begun: draft.begun };
}

/** After leaving the field, a text that its owner hasn't answered stays until that happens; any other gives way to the value. */
export function leaveDraft({ value, text, begun }: TextDraft): TextDraft {
  return begun === value ? { value, text } : { value };
}
