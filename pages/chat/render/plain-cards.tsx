/*
 * Turns a bubble into cards through `plainCardsOf`, one for a tool call and one for each entry of
 * a preview, and draws each as a block of code.
 */
import { useTranslate } from "#/pages/kit/use-translate";
import { CodeBlock } from "#/pages/preview/markdown/code-block";
import type { PreviewBubble, ToolCallBubble } from "./bubble";
import { type PlainCard, plainCardsOf } from "./plain-card";
import styles from "./plain-cards.module.css";

/** What has no view of its own yet: each thing by its title and its data. */
export function PlainCards({ bubble }: { readonly bubble: PreviewBubble | ToolCallBubble }) {
  const t = useTranslate();
  return (
    <div className={styles.cards}>
      {plainCardsOf(bubble, t).map((card, index) => (
        <Card key={index} {...card} />
      ))}
    </div>
  );
}

function Card({ title, data }: PlainCard) {
  // The title "text/html" gives "html"; one such as "table" doesn't match and leaves the language
  // empty.
  const [, language = ""] = /^text\/(.+)/.exec(title) ?? [];
  // Text is shown as it is, anything else as JSON. `JSON.stringify` gives undefined for undefined
  // data, hence the empty string below.
  const [code, form] = typeof data === "string" ? [data, language] : [JSON.stringify(data, null, 2), "json"];
  return <CodeBlock title={title} code={code ?? ""} language={form} />;
}
