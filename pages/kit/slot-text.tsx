import { Fragment, type ReactNode } from "react";
import { placeholder, type SlottedText } from "#/texts/translate";

interface SlotTextProps<Name extends string> {
  /** What `t.slotted` answers. */
  readonly text: SlottedText<Name>;
  readonly slots: Readonly<Record<Name, ReactNode>>;
}

/** A text with elements in the places of its placeholders, such as links in the middle of a sentence. */
export function SlotText<Name extends string>({ text, slots }: SlotTextProps<Name>) {
  const elements = new Map<string, ReactNode>(Object.entries(slots));
  // Splitting by the placeholder leaves texts and names in turn.
  return text
    .split(placeholder)
    .map((part, index) => <Fragment key={index}>{index % 2 ? elements.get(part) : part}</Fragment>);
}
