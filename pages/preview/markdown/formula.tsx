import clsx from "clsx";
import { use, useMemo } from "react";
import { FormulaCrowdContext } from "./formula-crowd";
import { TypesetterContext, useTypesetter } from "./use-typesetter";
import styles from "./formula.module.css";

interface FormulaProps {
  readonly source: string;
  /** It stands on a line of its own. */
  readonly isDisplayed: boolean;
}

/** A formula in TeX. One with a mistake shows its source, and so does one that is too large. */
export function Formula({ source, isDisplayed }: FormulaProps) {
  const typesetter = use(TypesetterContext);
  useTypesetter(); // has it loaded
  const isAmongMany = use(FormulaCrowdContext);
  const markup = useMemo(
    () => typesetter?.typeset(source, isDisplayed, isAmongMany),
    [typesetter, source, isDisplayed, isAmongMany],
  );
  const className = clsx(styles.formula, isDisplayed && styles.displayed);
  if (markup === undefined) return <code className={className}>{source}</code>;
  return <span className={className} dangerouslySetInnerHTML={{ __html: markup }} />;
}
