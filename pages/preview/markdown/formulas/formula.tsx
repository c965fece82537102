import clsx from "clsx";
import { use, useMemo } from "react";
import { EquationNumbers, isReference, withReferences } from "./equation-numbers";
import { FormulaCrowdContext } from "./formula-crowd";
import { TypesetterContext, useTypesetter } from "./use-typesetter";
import styles from "./formula.module.css";

interface FormulaProps {
  readonly source: string;
  /** It stands on a line of its own. */
  readonly isDisplayed: boolean;
  /** The number of the equation before it. */
  readonly lastEquation: number;
}

/** A formula in TeX. One with a mistake shows its source, and so does one that is too large. */
export function Formula({ source: written, isDisplayed, lastEquation }: FormulaProps) {
  const source = written.includes("ref{") ? withReferences(written, use(EquationNumbers)) : written;
  const typesetter = use(TypesetterContext);
  useTypesetter(); // has it loaded
  const isAmongMany = use(FormulaCrowdContext);
  const markup = useMemo(
    () => typesetter?.typeset(source, isDisplayed, isAmongMany),
    [typesetter, source, isDisplayed, isAmongMany],
  );
  if (isReference(written)) return source;
  const className = clsx(styles.formula, isDisplayed && styles.displayed);
  if (markup === undefined) return <code className={className}>{written}</code>;
  const counterReset = `katexEqnNo ${lastEquation} mmlEqnNo ${lastEquation}`;
  return (
    <span
      className={className}
      style={isDisplayed ? { counterReset } : undefined}
      dangerouslySetInnerHTML={{ __html: markup }}
    />
  );
}
