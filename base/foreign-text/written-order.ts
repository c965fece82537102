/** Signs that turn the order of letters round, or of numbers and signs alone. */
export const turningSigns = /[\u061C\u200E\u200F\u202A-\u202E\u2066-\u2069]/g;

/** Such as code, which runs in the order in which it is written: else a command could read as a comment. */
export const inWrittenOrder = (text: string): string => text.replaceAll(turningSigns, "");
