import { fieldWeight, heaviestLetter, mostInField } from "./field-weight";
import { withoutHidden } from "./without-hidden";

/**
 * Takes texts that strangers offer one to say, one after the other: of each what one can see, and of what is beyond all measure
 * the beginning.
 */
export function offeredTexts(): (text: string) => string {
  let room = mostInField;
  return (offered) => {
    const text = withoutHidden(offered);
    const weight = fieldWeight(text);
    const taken = weight <= room ? text : `${text.slice(0, room / heaviestLetter)}…`;
    room = Math.max(0, room - weight);
    return taken;
  };
}

/** One such text alone. */
export const offeredText = (text: string): string => offeredTexts()(text);
