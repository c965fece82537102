import clsx from "clsx";
import {
  memo,
  type ReactNode,
  startTransition,
  use,
  useEffect,
  useMemo,
  useReducer,
  useRef,
  useState,
} from "react";
import { sameItems } from "#/base/equality";
import { isPageFull } from "#/pages/kit/draw-in-turn";
import { useWasSeenAtOnce } from "#/pages/kit/use-was-seen";
import { PlainText } from "../plain-text";
import { AuthoredContext } from "./coded-text";
import { CrowdedContext } from "./crowded-context";
import { EquationNumbers } from "./formulas/equation-numbers";
import { FormulaCrowdContext, isFullOfFormulas } from "./formulas/formula-crowd";
import { TypesetterContext, useTypesetter } from "./formulas/use-typesetter";
import type { HeldPictures } from "./held-pictures";
import type { MarkdownBlock } from "./markdown-block";
import { MarkdownBlocks } from "./markdown-blocks";
import { authorSyntax, markdownSyntax, markdownWithoutMarkup } from "./markdown-syntax";
import { markupElements } from "./markup-elements";
import { ReaderNames } from "./reader-names";
import { afterFrame, endTurn, isTurnFull, isTurnOver } from "./text-turn";
import { keepMentioned, withinDepth } from "./written-markup";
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

/** Parts of a long text that are out of sight cost nothing. Each holds so much at most, or a single block. */
const partLimits = { blocks: 24, blocksFarOff: 48, weight: 16_000 };

/** Beside many others, so long a part of a text costs nothing either as long as it is out of sight. */
const longPart = 2000;

/** How high a text probably is. */
const linesOf = (length: number) => Math.ceil(length / 80);

/**
 * A longer text is drawn where one reads it, and so is one with hundreds of formulas, which weigh more than their letters: the
 * Tab key leads through all that is drawn, in sight or not.
 */
const drawnAtOnce = { blocks: 1000, extraWeight: 60_000 };

/** Text as people and models write it in a chat. While it grows, only its last blocks are read and drawn again. */
export function ChatMarkdown(props: ChatMarkdownProps) {
  const { content, isGrowing = false, showsMarkup, base } = props;
  const syntax = use(AuthoredContext) ? authorSyntax : markdownSyntax;
  const [reader] = useState(() => new MarkdownBlocks(showsMarkup ? markdownWithoutMarkup : syntax));
  const loadedTypesetter = useTypesetter(false);
  const [typesetter, takeTypesetter] = useState(loadedTypesetter);
  const isNew = reader.blocks.length === 0;
  const mustWait =
    ((isGrowing || !isNew) && isTurnOver()) ||
    (isNew && isTurnFull(MarkdownBlocks.weightOfBeginning(content)));
  const blocks = mustWait ? reader.blocks : reader.update(content, isGrowing);
  if (!mustWait && typesetter !== loadedTypesetter) takeTypesetter(loadedTypesetter);
  const isOpen = isGrowing || reader.isBehind || mustWait;
  const text = useRef<HTMLDivElement>(null);
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    endTurn();
    if (!isOpen) return;
    void text.current?.offsetHeight; // has the browser lay the text out now, so that this counts too
    const restMs = mustWait ? 0 : reader.drawn();
    if (restMs === undefined) return;
    // The page may do other things between the blocks.
    return afterFrame(() => startTransition(drawAgain), restMs);
  });
  const isFull = !isGrowing && isPageFull();
  const parts: ReactNode[] = [];
  let extraWeight = 0;
  for (let start = 0, end = 0; start < blocks.length; start = end) {
    const isBeyond = start >= drawnAtOnce.blocks || extraWeight >= drawnAtOnce.extraWeight;
    end = endOfPart(blocks, start, isBeyond ? partLimits.blocksFarOff : partLimits.blocks);
    const part = blocks.slice(start, end);
    extraWeight += weightOfAll(part) - lengthOf(part);
    parts.push(
      <Part
        key={start}
        blocks={part}
        isGrowing={isGrowing && end >= blocks.length}
        isOfLong={start > 0 || end < blocks.length}
        isFarOff={!isGrowing && (isBeyond || isFull)}
        isSettled={!isOpen}
        base={base}
        pictures={reader.pictures}
      />,
    );
  }
  return (
    <div ref={text} className={clsx(styles.markdown, isGrowing && styles.growing)}>
      {isNew && mustWait && <div style={{ height: `${linesOf(content.length)}lh` }} />}
      <TypesetterContext value={typesetter}>
        <EquationNumbers value={reader.equations.numberOf}>{parts}</EquationNumbers>
      </TypesetterContext>
    </div>
  );
}

const weightOf = ({ source, weight = source.length }: MarkdownBlock) => weight;

const weightOfAll = (blocks: readonly MarkdownBlock[]) =>
  blocks.reduce((sum, block) => sum + weightOf(block), 0);

const lengthOf = (blocks: readonly MarkdownBlock[]) =>
  blocks.reduce((sum, { source }) => sum + source.length, 0);

function endOfPart(blocks: readonly MarkdownBlock[], start: number, mostBlocks: number): number {
  let end = start;
  let weight = 0;
  do weight += weightOf(blocks[end++]!);
  while (
    end < blocks.length &&
    end - start < mostBlocks &&
    weight + weightOf(blocks[end]!) <= partLimits.weight
  );
  return end;
}

/** Of so many Chinese signs, browsers take long to find out which may stand close together. */
const hasManySigns = ({ source }: MarkdownBlock) =>
  (source.match(/[\u2018-\u201D\u3000-\u303F\uFF00-\uFF65]/g)?.length ?? 0) > 1000;

interface PartProps {
  readonly blocks: readonly MarkdownBlock[];
  /** More will follow the last block. */
  readonly isGrowing: boolean;
  /** There are other parts. */
  readonly isOfLong: boolean;
  /** Until one comes near, its source stands in its place. */
  readonly isFarOff: boolean;
  /** No more parts are on their way, which would push this one out of sight. */
  readonly isSettled: boolean;
  readonly base: string | undefined;
  readonly pictures: HeldPictures;
}

const Part = memo(
  function Part({ blocks, isGrowing, isOfLong, isFarOff, isSettled, base, pictures }: PartProps) {
    const place = useRef<HTMLDivElement>(null);
    const isCrowded = use(CrowdedContext);
    // How it is laid out never changes: where that does, browsers lose the place of those who read there.
    const [layout] = useState(() => ({
      className: (isOfLong || (isCrowded && (isGrowing || weightOfAll(blocks) > longPart))) && styles.long,
      style: { containIntrinsicBlockSize: `auto ${linesOf(lengthOf(blocks))}lh` },
    }));
    const wasSeen = useWasSeenAtOnce(place, isFarOff, isSettled && 1000);
    const text = blocks.map(({ source }) => source).join("\n");
    const isCrowdOfFormulas = useMemo(() => isFullOfFormulas(text), [text]);
    if (!wasSeen) {
      return (
        <div ref={place} className={clsx(styles.part, styles.source, layout.className)}>
          {text}
        </div>
      );
    }
    return (
      <div
        className={clsx(styles.part, layout.className, !blocks.some(hasManySigns) && styles.trimmed)}
        style={layout.style}
      >
        <FormulaCrowdContext value={isCrowdOfFormulas}>
          {blocks.map((block, index) => (
            <Block
              key={index}
              block={block}
              isGrowing={isGrowing && index === blocks.length - 1}
              base={base}
              pictures={pictures}
            />
          ))}
        </FormulaCrowdContext>
      </div>
    );
  },
  (one, other) =>
    one.isGrowing === other.isGrowing &&
    one.isSettled === other.isSettled &&
    one.base === other.base &&
    sameItems(one.blocks, other.blocks),
);

interface BlockProps extends Pick<PartProps, "isGrowing" | "base" | "pictures"> {
  readonly block: MarkdownBlock;
}

const Block = memo(function Block({ block, isGrowing, base, pictures }: BlockProps) {
  const isAuthored = use(AuthoredContext);
  const withNames = use(ReaderNames);
  if (block.isPlain) {
    const text = withNames(pictures.putBack(block.source, block));
    return <PlainText text={text} continues={block.continues} />;
  }
  const markup = markdownSyntax.parser([...block.tokens]);
  const isWritten = /<[a-z]/i.test(block.source); // all other elements come from marks, and have an end
  const mended = isWritten ? withinDepth(keepMentioned(markup, isGrowing)) : markup;
  const elements = markupElements(pictures.putBack(mended, block), {
    isGrowing,
    base,
    isAuthored,
    withNames,
  });
  if (!block.continues) return elements;
  const isParagraph = block.tokens[0]?.type === "paragraph";
  return <div className={isParagraph ? styles.flowing : styles.continued}>{elements}</div>;
});
