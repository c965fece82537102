import { useValue } from "#/pages/kit/use-value";
import { ChatMarkdown } from "#/pages/preview/markdown/chat-markdown";
import { AttachmentView } from "./attachment-view";
import type { TextBubble } from "./bubble";
import { takeMediaMarks } from "./media-marks";
import styles from "./reply-text.module.css";

/** What the assistant says. This view alone follows every token. */
export function ReplyText({ bubble: { text$, isGrowing } }: { readonly bubble: TextBubble }) {
  const { text, files } = takeMediaMarks(useValue(text$), isGrowing);
  return (
    <div className={styles.text}>
      <ChatMarkdown content={text} isGrowing={isGrowing} />
      {files.map(({ kind, address }, index) => (
        <AttachmentView
          key={index}
          isFromText
          attachment={{ url: address, ...(kind === "image" && { type: "image/*" }) }}
        />
      ))}
    </div>
  );
}
