import sharedWords from "./source/shared-words";

/**
 * Every text of the pages, in both languages. Pages take only the type from here: their texts come from `languages/`,
 * one language at a time.
 */
export const pageSource = {
  ...sharedWords,
};

export type PageSource = typeof pageSource;
