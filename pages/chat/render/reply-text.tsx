import { useValue } from "#/pages/kit/use-value";
import type { TextBubble } from "./bubble";
import { MarkedText } from "./marked-text";
import { useMessageContext } from "./message-context";

/** What the assistant says. This view alone follows every token. */
export function ReplyText({ bubble: { text$, isGrowing } }: { readonly bubble: TextBubble }) {
  const toHostPaths = useValue(useMessageContext().toHostPaths$);
  return <MarkedText content={toHostPaths(useValue(text$))} isGrowing={isGrowing} />;
}
