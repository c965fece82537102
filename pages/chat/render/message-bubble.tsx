import { useValue } from "#/pages/kit/use-value";
import type { Bubble } from "./bubble";

interface MessageBubbleProps {
  readonly bubble: Bubble;
}

/** Draws one row of a conversation. It needs a `MessageContext` around it. @public */
export function MessageBubble({ bubble }: MessageBubbleProps) {
  return bubble.kind === "text" ? <Text text$={bubble.text$} /> : <>{bubble.kind}</>;
}

function Text({ text$ }: Pick<Extract<Bubble, { kind: "text" }>, "text$">) {
  return <p>{useValue(text$)}</p>;
}
