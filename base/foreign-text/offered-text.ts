import { fieldWeight, heaviestLetter, mostInField } from "./field-weight";

/** Takes texts that strangers offer one to say, one after the other: of what is beyond all measure the beginning. */
export function offeredTexts(): (text: string) => string {
  let room = mostInField;
  return (text) => {
    const weight = fieldWeight(text);
    const taken = weight <= room ? text : `${text.slice(0, room / heaviestLetter)}…`;
    room = Math.max(0, room - weight);
    return taken;
  };
}

/** One such text alone. */
export const offeredText = (text: string): string => offeredTexts()(text);
