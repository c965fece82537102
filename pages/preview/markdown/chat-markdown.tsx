import clsx from "clsx";
import { memo, useState } from "react";
import styles from "./chat-markdown.module.css";
import { type MarkdownBlock, MarkdownBlocks } from "./markdown-blocks";
import { markdownSyntax } from "./markdown-syntax";
import { markupElements } from "./markup-elements";

interface ChatMarkdownProps {
  readonly content: string;
  /** More text is on its way. */
  readonly isGrowing?: boolean;
  readonly className?: string;
}

/** Text as people and models write it in a chat. While it grows, only its last blocks are read and drawn again. */
export function ChatMarkdown({ content, isGrowing = false, className }: ChatMarkdownProps) {
  const [reader] = useState(() => new MarkdownBlocks());
  const blocks = reader.update(content, isGrowing);
  return (
    <div className={clsx(styles.markdown, className)}>
      {blocks.map((block, index) => (
        <Block key={index} block={block} isGrowing={isGrowing && index === blocks.length - 1} />
      ))}
    </div>
  );
}

interface BlockProps {
  readonly block: MarkdownBlock;
  readonly isGrowing: boolean;
}

const Block = memo(function Block({ block, isGrowing }: BlockProps) {
  return markupElements(markdownSyntax.parser([...block.tokens]), isGrowing);
});
