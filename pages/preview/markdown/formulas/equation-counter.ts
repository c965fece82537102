import type { Marked, Tokens } from "marked";
import type { MarkdownBlock } from "../markdown-block";
import { numberRows, withNumber } from "./equation-numbers";
import { isDisplayedFormula } from "./formula-syntax";

/** Numbers the equations of one text throughout. */
export class EquationCounter {
  readonly #syntax: Marked;
  readonly #labelled = new Map<string, string>();
  /** Tells the number of the equation that has a label. It is another function when there are more of them. */
  numberOf = numbersIn(this.#labelled);

  constructor(syntax: Marked) {
    this.#syntax = syntax;
  }

  /** Notes in each formula of a block the number of the last equation before it, and answers that of the last one in it. */
  count({ source, tokens }: MarkdownBlock, last: number): number {
    if (!/\\(?:begin|label)\{/.test(source)) return last;
    const known = this.#labelled.size;
    void this.#syntax.walkTokens([...tokens], (token) => {
      if (!isDisplayedFormula(token)) return;
      const formula = token as Tokens.Generic;
      const text = withNumber(formula["text"] as string);
      Object.assign(formula, { text, last });
      last = numberRows(text, last, this.#labelled);
    });
    if (this.#labelled.size > known) this.numberOf = numbersIn(this.#labelled);
    return last;
  }
}

const numbersIn = (labelled: ReadonlyMap<string, string>) => (label: string) => labelled.get(label);
