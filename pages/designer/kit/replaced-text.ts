import { createContext } from "react";
import { noop } from "#/base/noop";

/** Hears of a text that somebody else had put into a field while the user typed there, and that the user's has replaced. */
export const ReplacedTextContext = createContext<(text: string, field: Element) => void>(noop);
