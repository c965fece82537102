import type { ComponentProps } from "react";
import { ChatMarkdown } from "./chat-markdown";
import { AuthoredContext } from "./coded-text";

/**
 * What somebody has written about their work, as in a read-me. It is read as files are: a line that ends goes on in the next
 * one, short codes stand for emojis, and colours and alignment stay.
 */
export function AuthorMarkdown(text: ComponentProps<typeof ChatMarkdown>) {
  return (
    <AuthoredContext value>
      <ChatMarkdown {...text} />
    </AuthoredContext>
  );
}
