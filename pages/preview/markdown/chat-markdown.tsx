import { memo, useState } from "react";
import { type MarkdownBlock, MarkdownBlocks } from "./markdown-blocks";
import { markdownSyntax } from "./markdown-syntax";
import { markupElements } from "./markup-elements";

interface ChatMarkdownProps {
  readonly content: string;
  /** More text is on its way. */
  readonly isGrowing?: boolean;
}

export function ChatMarkdown({ content, isGrowing = false }: ChatMarkdownProps) {
  const [reader] = useState(() => new MarkdownBlocks());
  const blocks = reader.update(content, isGrowing);
  return (
    <div>
      {blocks.map((block, index) => (
        <Block key={index} block={block} isGrowing={isGrowing && index === blocks.length - 1} />
      ))}
    </div>
  );
}

const Block = memo(function Block({ block, isGrowing }: { block: MarkdownBlock; isGrowing: boolean }) {
  return markupElements(markdownSyntax.parser([...block.tokens]), isGrowing);
});
