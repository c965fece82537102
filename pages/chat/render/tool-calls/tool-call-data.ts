import type { ToolCallBubble } from "../bubble";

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
