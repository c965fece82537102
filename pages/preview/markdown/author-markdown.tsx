import type { ComponentProps } from "react";
import { ChatMarkdown } from "./chat-markdown";
import { ShortCodesContext } from "./coded-text";

/** What somebody has written about their work, as in a read-me, where short codes stand for emojis. */
export function AuthorMarkdown(text: ComponentProps<typeof ChatMarkdown>) {
  return (
    <ShortCodesContext value>
      <ChatMarkdown {...text} />
    </ShortCodesContext>
  );
}
