/** Signs that turn the order of letters round, or of numbers and signs alone. */
export const turningSigns = /[\u061C\u200E\u200F\u202A-\u202E\u2066-\u2069]/g;

export const inWrittenOrder = (text: string): string => text.replaceAll(turningSigns, "");

/** A shell takes each for a key that is pressed. Nobody sees them. */
const keys = /[^\P{Cc}\t\n]/gu;

/** A text to paste anywhere: its lines end as one sees them, and it presses no keys. */
export const withoutKeys = (text: string): string => text.replaceAll(/\r\n?/g, "\n").replaceAll(keys, "");

/** Code as one sees it, so that it does what it says wherever it is copied to: else a command could read as a comment. */
export const asCode = (text: string): string => withoutKeys(inWrittenOrder(text));

/** A path or an address as one pastes it, where the end of a line would be the end of a command. None needs such signs. */
export const inOneLine = (address: string): string => address.replaceAll(/\p{Cc}/gu, "");
