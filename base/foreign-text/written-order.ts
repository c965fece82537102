/** Signs that turn the order of all letters round, also of Latin ones. No script needs them to be read. */
export const turningSigns = /[\u202A-\u202E\u2066-\u2069]/g;

/** Such as code, which runs in the order in which it is written: else a command could read as a comment. */
export const inWrittenOrder = (text: string): string => text.replaceAll(turningSigns, "");
