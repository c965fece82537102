import { CopyButton } from "#/pages/kit/copy-button";
import { useValue } from "#/pages/kit/use-value";
import { AgentAvatar } from "./agent-avatar";
import type { Bubble } from "./bubble";
import type { ConversationRow } from "./conversation-rows";
import { LoadingMark } from "./loading-mark";
import { ownWordsOf } from "./long-text";
import { MessageBubble } from "./message-bubble";
import { useMessageContext } from "./message-context";
import styles from "./message-row.module.css";

interface MessageRowProps {
  readonly row: ConversationRow;
}

/** One message of a conversation. It needs a `MessageContext` around it. */
export function MessageRow({ row }: MessageRowProps) {
  const { toHostPaths$ } = useMessageContext();
  const bubbles = useValue(row.bubbles$);
  const [first] = bubbles;
  if (!first) return null;
  const { role, hasAvatar } = first;
  const isGoingOn = bubbles.at(-1)!.kind === "loading";
  const said = bubbles.filter((bubble) => bubble.kind !== "loading");

  /** With the names of files that one sees. */
  function wordsToCopy(): string {
    const words = wordsOf(said).join("\n\n");
    return role === "assistant" ? toHostPaths$.peek()(words) : words;
  }
  return (
    <article className={styles.row} data-role={role}>
      {hasAvatar && <AgentAvatar />}
      {said.map((bubble) => (
        <MessageBubble key={bubble.key} bubble={bubble} />
      ))}
      {/* While a reply goes on, the sign for it has this place, so that nothing moves when it ends. */}
      {(role === "user" || !isGoingOn) && (
        <footer className={styles.footer}>
          {wordsOf(said).length > 0 && <CopyButton read={wordsToCopy} />}
        </footer>
      )}
      {isGoingOn && <LoadingMark className={styles.mark} />}
    </article>
  );
}

/** What is said, or else what is said in the groups: an answer may have been given as one of the steps. */
function wordsOf(bubbles: readonly Bubble[]): readonly string[] {
  const words = bubbles.flatMap((bubble) => {
    if (bubble.kind === "text") return bubble.text$.peek() || [];
    return bubble.kind === "user-text" ? ownWordsOf(bubble.text) : [];
  });
  if (words.length > 0) return words;
  return bubbles.flatMap((bubble) => ("children" in bubble ? wordsOf(bubble.children) : []));
}
