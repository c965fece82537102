import { CopyButton } from "#/pages/kit/copy-button";
import { InSteps } from "#/pages/kit/in-steps";
import { useValue } from "#/pages/kit/use-value";
import { CrowdedContext } from "#/pages/preview/markdown/crowded-context";
import { AgentAvatar } from "./agent-avatar";
import type { Bubble } from "./bubble";
import type { ConversationRow } from "./conversation-rows";
import { HeavyPieces } from "./heavy-piece";
import { LoadingMark } from "./loading-mark";
import { MessageBubble } from "./message-bubble";
import { useMessageContext } from "./message-context";
import { textOfRow, wordsOf } from "./row-text";
import styles from "./message-row.module.css";

/** Among more pieces, each of which may grow, long texts are drawn where one sees them. */
const mostWhole = 5;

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

  return (
    <article className={styles.row} data-role={role}>
      {hasAvatar && <AgentAvatar />}
      <CrowdedContext value={countPieces(said) > mostWhole}>
        <HeavyPieces>
          <InSteps
            items={said}
            lines={3}
            stepClass={styles.step}
            draw={(bubble) => <MessageBubble key={bubble.key} bubble={bubble} />}
          />
        </HeavyPieces>
      </CrowdedContext>
      {/* While a reply goes on, the sign for it has this place, so that nothing moves when it ends. */}
      {(role === "user" || !isGoingOn) && (
        <footer className={styles.footer}>
          {wordsOf(said).length > 0 && <CopyButton read={() => textOfRow(said, toHostPaths$.peek())} />}
        </footer>
      )}
      {isGoingOn && <LoadingMark className={styles.mark} />}
    </article>
  );
}

const countPieces = (bubbles: readonly Bubble[]): number =>
  bubbles.reduce((sum, bubble) => sum + ("children" in bubble ? countPieces(bubble.children) : 1), 0);
