import type { PageTranslate } from "#/texts/page-texts";
import type { PreviewBubble, ToolCallBubble } from "./bubble";
import { describeToolCall } from "./tool-call-title";

/** Something that has no view of its own yet: its title, and what it holds. */
export interface PlainCard {
  readonly title: string;
  readonly data: unknown;
}

export function plainCardsOf(bubble: ToolCallBubble | PreviewBubble, t: PageTranslate): readonly PlainCard[] {
  if (bubble.kind !== "preview")
    return [{ title: describeToolCall(bubble, t).name, data: toolCallData(bubble) }];
  return Object.values(bubble.previews).map(({ type, data }) => ({ title: type, data }));
}

/** What a tool was given and what it has answered, for those who want to know. */
export function toolCallData({ call, errorText: error }: ToolCallBubble): Readonly<Record<string, unknown>> {
  const { input, output, metadata: { status: _, ...metadata } = {} } = call;
  return {
    input,
    ...(output !== undefined && { output }),
    ...(error !== undefined && { error }),
    ...(Object.keys(metadata).length > 0 && { metadata }),
  };
}
