import { fieldWeight, heaviestLetter, mostInField } from "./field-weight";
import { withoutHidden } from "./without-hidden";

/** In place of a long picture, fields show a mark alone. */
const picture = /\bdata:image\/[^\s)"'<>]*/g;
const longPicture = 10_000;

/**
 * Takes texts that strangers offer one to say, one after the other: of each what one can see, and of what is beyond all measure
 * the beginning.
 */
export function offeredTexts(): (text: string) => string {
  let room = mostInField;
  return (offered) => {
    const text = withoutHidden(offered).replaceAll(picture, (found) =>
      found.length < longPicture ? found : "",
    );
    const weight = fieldWeight(text);
    const taken = weight <= room ? text : `${text.slice(0, room / heaviestLetter)}…`;
    room = Math.max(0, room - weight);
    return taken;
  };
}

/** One such text alone. */
export const offeredText = (text: string): string => offeredTexts()(text);
