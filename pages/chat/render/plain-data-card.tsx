import { CodeBlock } from "#/pages/preview/markdown/code-block";
import type { PlainCard } from "./plain-card";
import styles from "./plain-data-card.module.css";

/** Shows something that has no view of its own by its title and its data. */
export function PlainDataCard({ title, data }: PlainCard) {
  const isText = typeof data === "string";
  return (
    <figure className={styles.card}>
      <figcaption>{title}</figcaption>
      <CodeBlock
        code={isText ? data : (JSON.stringify(data, null, 2) ?? "")}
        language={isText ? "" : "json"}
      />
    </figure>
  );
}
