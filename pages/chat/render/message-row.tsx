import { useValue } from "#/pages/kit/use-value";
import { AgentAvatar } from "./agent-avatar";
import type { Bubble } from "./bubble";
import type { ConversationRow } from "./conversation-rows";
import { CopyButton } from "#/pages/kit/copy-button";
import { MessageBubble } from "./message-bubble";
import styles from "./message-row.module.css";

interface MessageRowProps {
  readonly row: ConversationRow;
}

/** One message of a conversation. It needs a `MessageContext` around it. @public */
export function MessageRow({ row }: MessageRowProps) {
  const bubbles = useValue(row.bubbles$);
  const [first] = bubbles;
  if (!first) return null;
  return (
    <article className={styles.row} data-role={first.role}>
      {first.hasAvatar && <AgentAvatar />}
      {bubbles.map((bubble) => (
        <MessageBubble key={bubble.key} bubble={bubble} />
      ))}
      {bubbles.at(-1)!.kind !== "loading" && (
        // As high as the sign that more is coming, so that nothing moves when that goes.
        <footer className={styles.footer}>
          {bubbles.some(textOf) && (
            <CopyButton read={() => bubbles.map(textOf).filter(Boolean).join("\n\n")} />
          )}
        </footer>
      )}
    </article>
  );
}

/** What a bubble says in words of its own. */
function textOf(bubble: Bubble): string | undefined {
  if (bubble.kind === "text") return bubble.text$.peek();
  return bubble.kind === "user-text" ? bubble.text : undefined;
}
