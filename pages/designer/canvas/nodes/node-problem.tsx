import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import styles from "./node-problem.module.css";

/** Stands in place of the cards while the node's block isn't there. */
export function NodeProblem({ node }: { readonly node: NodeStore }) {
  const [t, words] = [useTranslate(), useDesignerTexts()];
  const problem = useValue(node.problem$);
  if (!problem) return null;
  return (
    <p className={styles.problem} data-problem={problem} role="status">
      {problem === "missing" ? t("errorNode.blockNotFound") : words("installing")}
    </p>
  );
}
