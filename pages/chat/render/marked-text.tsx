import { memo, use } from "react";
import { InSteps } from "#/pages/kit/in-steps";
import { AttachmentView, diskPath } from "#/pages/preview/files/attachment-view";
import { ChatMarkdown } from "#/pages/preview/markdown/chat-markdown";
import { ReaderNames } from "#/pages/preview/markdown/reader-names";
import { HeavyPiece } from "./heavy-piece";
import { type MarkedFile, takeMediaMarks } from "./media-marks";
import styles from "./marked-text.module.css";
import rowStyles from "./message-row.module.css";

interface MarkedTextProps {
  readonly content: string;
  /** More text is on its way. */
  readonly isGrowing?: boolean;
  /** Shows markup as it was written, instead of what it means. */
  readonly showsMarkup?: boolean;
}

/** A text with the files that marks in it name. */
export function MarkedText({ content, isGrowing = false, showsMarkup }: MarkedTextProps) {
  const { text, files } = takeMediaMarks(content, isGrowing);
  return (
    <div className={styles.text}>
      <ChatMarkdown content={text} isGrowing={isGrowing} showsMarkup={showsMarkup} />
      <InSteps
        items={files}
        lines={10}
        stepClass={rowStyles.step}
        draw={({ kind, address }, index) => (
          <HeavyPiece key={index} lines={10}>
            <NamedFile kind={kind} address={address} />
          </HeavyPiece>
        )}
      />
    </div>
  );
}

/** Stays as it is while the text grows. */
const NamedFile = memo(function NamedFile({ kind, address }: MarkedFile) {
  const withNames = use(ReaderNames);
  const url = diskPath.test(address) ? withNames(address) : address;
  return <AttachmentView isFromText attachment={{ url, type: `${kind}/*` }} />;
});
