/*
 * Shows a tool call as a block of indented JSON under the name that `describeToolCall` gives it.
 */
import { useTranslate } from "#/pages/kit/use-translate";
import { CodeBlock } from "#/pages/preview/markdown/code-block";
import type { ToolCallBubble } from "./bubble";
import { toolCallData } from "./tool-call-data";
import { describeToolCall } from "./tool-call-title";

/** A result that has no view of its own yet. */
export function PlainCard({ bubble }: { readonly bubble: ToolCallBubble }) {
  // The hook is called within the argument, yet on every render, as React demands.
  const { name } = describeToolCall(bubble, useTranslate());
  return <CodeBlock title={name} code={JSON.stringify(toolCallData(bubble), null, 2)} language="json" />;
}
