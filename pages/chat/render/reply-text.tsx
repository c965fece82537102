/*
 * Follows two changing values, the text of a bubble and the function that rewrites paths, and
 * draws the text as marked text with that function provided to whatever is rendered inside it.
 */
import { useValue } from "#/pages/kit/use-value";
import { ReaderNames } from "#/pages/preview/markdown/reader-names";
import type { TextBubble } from "./bubble";
import { MarkedText } from "./marked-text";
import { useMessageContext } from "./message-context";

/** What the assistant says. This view alone follows every token. */
export function ReplyText({ bubble: { text$, isGrowing } }: { readonly bubble: TextBubble }) {
  const toHostPaths = useValue(useMessageContext().toHostPaths$);
  return (
    <ReaderNames value={toHostPaths}>
      <MarkedText content={useValue(text$)} isGrowing={isGrowing} />
    </ReaderNames>
  );
}
