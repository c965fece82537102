/** Under names that begin so, a window's storage keeps what somebody has written in the chat and not sent. */
export const draftPrefix = "zavik.chat.";
