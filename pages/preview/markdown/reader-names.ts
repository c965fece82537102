import { createContext } from "react";

/**
 * Puts names that the reader knows into words as they are drawn. Addresses stay as they were written: a link would tell those
 * names to whoever wrote it.
 */
export const ReaderNames = createContext((words: string) => words);
