import clsx from "clsx";
import { memo, type ReactNode, use, useEffect, useReducer, useRef, useState } from "react";
import { sameItems } from "#/base/equality";
import { AuthoredContext } from "./coded-text";
import { type MarkdownBlock, MarkdownBlocks } from "./markdown-blocks";
import { authorSyntax, markdownSyntax, markdownWithoutMarkup } from "./markdown-syntax";
import { keepMentioned, markupElements } from "./markup-elements";
import styles from "./chat-markdown.module.css";

interface ChatMarkdownProps {
  readonly content: string;
  /** More text is on its way. */
  readonly isGrowing?: boolean;
  /** Shows markup as it was written, instead of what it means. */
  readonly showsMarkup?: boolean;
  /** Where the text lies, for the addresses in it that tell only the way from there. */
  readonly base?: string;
}

/** Parts of a long text that are out of sight cost nothing. */
const blocksInPart = 24;

/** Text as people and models write it in a chat. While it grows, only its last blocks are read and drawn again. */
export function ChatMarkdown(props: ChatMarkdownProps) {
  const { content, isGrowing = false, showsMarkup, base } = props;
  const syntax = use(AuthoredContext) ? authorSyntax : markdownSyntax;
  const [reader] = useState(() => new MarkdownBlocks(showsMarkup ? markdownWithoutMarkup : syntax));
  const blocks = reader.update(content, isGrowing);
  const text = useRef<HTMLDivElement>(null);
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    if (!isGrowing) return;
    void text.current?.offsetHeight; // has the browser lay the text out now, so that this counts too
    const restMs = reader.drawn();
    if (restMs === 0) return;
    const timer = setTimeout(drawAgain, restMs);
    return () => clearTimeout(timer);
  });
  const parts: ReactNode[] = [];
  for (let start = 0; start < blocks.length; start += blocksInPart) {
    const end = start + blocksInPart;
    parts.push(
      <Part
        key={start}
        blocks={blocks.slice(start, end)}
        isGrowing={isGrowing && end >= blocks.length}
        base={base}
      />,
    );
  }
  const state = clsx(parts.length > 1 && styles.long, isGrowing && styles.growing);
  return (
    <div ref={text} className={clsx(styles.markdown, state)}>
      {parts}
    </div>
  );
}

interface PartProps {
  readonly blocks: readonly MarkdownBlock[];
  /** More will follow the last block. */
  readonly isGrowing: boolean;
  readonly base: string | undefined;
}

const Part = memo(
  function Part({ blocks, isGrowing, base }: PartProps) {
    return (
      <div className={styles.part}>
        {blocks.map((block, index) => (
          <Block key={index} block={block} isGrowing={isGrowing && index === blocks.length - 1} base={base} />
        ))}
      </div>
    );
  },
  (one, other) =>
    one.isGrowing === other.isGrowing && one.base === other.base && sameItems(one.blocks, other.blocks),
);

interface BlockProps {
  readonly block: MarkdownBlock;
  readonly isGrowing: boolean;
  readonly base: string | undefined;
}

const Block = memo(function Block({ block, isGrowing, base }: BlockProps) {
  const markup = markdownSyntax.parser([...block.tokens]);
  const isWritten = /<[a-z]/i.test(block.source); // all other elements come from marks, and have an end
  const elements = markupElements(isWritten ? keepMentioned(markup, isGrowing) : markup, {
    isGrowing,
    base,
    isAuthored: use(AuthoredContext),
  });
  return block.continues ? <div className={styles.continued}>{elements}</div> : elements;
});
