import clsx from "clsx";
import { type RefObject, useEffect, useEffectEvent, useRef, useState } from "react";
import { flushSync } from "react-dom";
import { needsEditor } from "#/base/foreign-text/field-weight";
import { inWrittenOrder } from "#/base/foreign-text/written-order";
import { createTurns } from "#/base/in-turn";
import { sleep } from "#/base/sleep";
import { lazyModule } from "#/pages/kit/lazy-module";
import { useWasSeen } from "#/pages/kit/use-was-seen";
import { PlainText, TextLines } from "../plain-text";
import type { CodeLanguage } from "./code-language";
import type { CodeSurface } from "./code-surface";
import styles from "./code-editor.module.css";

const useSurface = lazyModule(() => import("./code-surface"));

interface CodeEditorProps {
  readonly text: string;
  /** Plain text without one. */
  readonly language?: CodeLanguage | undefined;
  /** What the text is, for those who don't see it. */
  readonly label: string;
  readonly placeholder?: string;
  readonly readOnly?: boolean;
  /** Long lines of code go on below, where there is little room beside them. */
  readonly wraps?: boolean;
  /** It stands in a form: Tab leads to what follows. */
  readonly isField?: boolean;
  /** Has the focus from the start. */
  readonly autoFocus?: boolean;
  /** Gets the text after each edit, and shall come back with it. */
  readonly onChange?: (text: string) => void;
  /** Gives the editor its height; without one it is as high as its text. */
  readonly className?: string;
}

/** Nobody writes so much. What comes from elsewhere is only shown. */
const longest = 1_500_000;

/** More marks on a letter than any language has. Where thousands lie on top of each other, an editor looks for its end forever. */
const piles = /\p{M}{8,}/gu;
const mostPiled = 20_000;
const endlessPile = /(?<!\p{M})\p{M}{1000}/u;

/** Each gets a sign in its place that one sees, which takes an editor long. */
const mostTurned = 1000;

function isBeyondMeasure(text: string): boolean {
  if (text.length > longest || endlessPile.test(text)) return true;
  if (text.length - inWrittenOrder(text).length > mostTurned) return true;
  return text.length > mostPiled && text.replaceAll(piles, "").length < text.length - mostPiled;
}

/** A text in which people write code. */
export function CodeEditor(props: CodeEditorProps) {
  const { text, onChange } = props;
  const [known, setKnown] = useState(() => ({ text, isOnlyShown: isBeyondMeasure(text) }));
  // Others may write it, too, while somebody looks.
  if (known.text !== text) setKnown({ text, isOnlyShown: isBeyondMeasure(text) });
  if (known.isOnlyShown) return <PlainText text={text} />;
  const write = (next: string) => {
    setKnown({ ...known, text: next });
    onChange?.(next);
  };
  return <Editor {...props} onChange={write} />;
}

/** Lets one editor after the other begin, each in a moment of its own. */
const inTurn = createTurns();

/** Several long texts in one form would hold the page up together, and where none is in sight an editor draws too much. */
function useTurn(frame: RefObject<Element | null>, { text, autoFocus }: CodeEditorProps, isLoaded: boolean) {
  const [isLong] = useState(() => needsEditor(text));
  const wasSeen = useWasSeen(frame, isLong && !autoFocus, 0);
  const [hasTurn, setTurn] = useState(!isLong);
  const isReady = isLoaded && wasSeen;
  useEffect(() => {
    if (hasTurn || !isReady) return undefined;
    let isGone = false;
    void inTurn(async () => {
      if (isGone) return;
      flushSync(() => setTurn(true));
      await sleep(0);
    });
    return () => {
      isGone = true;
    };
  }, [hasTurn, isReady]);
  return hasTurn;
}

function Editor(props: CodeEditorProps) {
  const { text, language, label, placeholder } = props;
  const { readOnly = false, wraps = false, isField = false, autoFocus = false } = props;
  const loaded = useSurface();
  const frame = useRef<HTMLDivElement>(null);
  const module = useTurn(frame, props, loaded !== undefined) ? loaded : undefined;
  const surface = useRef<CodeSurface>(undefined);
  const tellChange = useEffectEvent((next: string) => props.onChange?.(next));
  const readFirst = useEffectEvent(() => ({ text, label }));
  useEffect(() => {
    if (!module) return;
    const options = { ...readFirst(), language, placeholder, readOnly, wraps, isField, onChange: tellChange };
    const created = (surface.current = new module.CodeSurface(frame.current!, options));
    if (autoFocus) created.focus();
    return () => created.dispose();
  }, [module, language, placeholder, readOnly, wraps, isField, autoFocus]);
  useEffect(() => surface.current?.takeOver(text), [text]);
  useEffect(() => surface.current?.rename(label), [label]);
  return (
    <div ref={frame} className={clsx(styles.editor, props.className)}>
      {!module && (
        <pre className={styles.text}>
          <TextLines text={text} />
        </pre>
      )}
    </div>
  );
}
