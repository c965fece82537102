import { useValue } from "#/pages/kit/use-value";
import type { TextBubble } from "./bubble";
import { MarkedText } from "./marked-text";

/** What the assistant says. This view alone follows every token. */
export function ReplyText({ bubble: { text$, isGrowing } }: { readonly bubble: TextBubble }) {
  return <MarkedText content={useValue(text$)} isGrowing={isGrowing} />;
}
