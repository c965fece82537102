import clsx from "clsx";
import { use, useMemo } from "react";
import { lazyModule } from "#/pages/kit/lazy-module";
import { copySources } from "./copy-formulas";
import { FormulaCrowdContext } from "./formula-crowd";
import styles from "./formula.module.css";

const useTypesetter = lazyModule(() => {
  document.addEventListener("copy", copySources);
  return import("./typesetter");
});

interface FormulaProps {
  readonly source: string;
  /** It stands on a line of its own. */
  readonly isDisplayed: boolean;
}

/** A formula in TeX. One with a mistake shows its source, and so does one that is too large. */
export function Formula({ source, isDisplayed }: FormulaProps) {
  const typesetter = useTypesetter();
  const isAmongMany = use(FormulaCrowdContext);
  const markup = useMemo(
    () => typesetter?.typeset(source, isDisplayed, isAmongMany),
    [typesetter, source, isDisplayed, isAmongMany],
  );
  const className = clsx(styles.formula, isDisplayed && styles.displayed);
  if (markup === undefined) return <code className={className}>{source}</code>;
  return <span className={className} dangerouslySetInnerHTML={{ __html: markup }} />;
}
