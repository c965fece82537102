import { type CSSProperties, memo, useEffect, useRef, useState } from "react";
import { sleep } from "#/base/sleep";
import { lazyModule } from "#/pages/kit/lazy-module";
import { useDarkMode } from "#/pages/kit/theme/theme-context";
import { useWhenNear } from "#/pages/kit/use-when-near";
import { CodeBlock } from "../../code/code-block";
import type { Picture } from "../../pictures/picture";
import { TextPicture } from "../text-picture";
import styles from "./diagram.module.css";

const useDrawer = lazyModule(() => import("./diagram-drawer"));

interface DiagramProps {
  readonly code: string;
  /** More of the source is on its way. */
  readonly isOpen: boolean;
}

/** A diagram by its source, which stands in its place when it can't be drawn. */
export function Diagram(props: DiagramProps) {
  const place = useRef<HTMLDivElement>(null);
  const isDark = useWhenNear(place, useDarkMode());
  return (
    <div ref={place}>
      <Drawing {...props} theme={isDark ? "dark" : "light"} />
    </div>
  );
}

interface DrawingProps extends DiagramProps {
  readonly theme: "dark" | "light";
}

const Drawing = memo(function Drawing({ code, isOpen, theme }: DrawingProps) {
  const drawings = useDrawer()?.drawings[theme];
  const known = isOpen ? undefined : drawings?.peek(code);
  const [failed, setFailed] = useState<string>();
  const [last, showDrawing] = useState<Picture>();
  // The one of another theme stands until this one is there, so that nothing moves.
  const drawing = known ?? (!isOpen && last?.alt === code ? last : undefined);
  const isMissing = !isOpen && !known && failed !== code;
  useEffect(() => {
    if (isMissing)
      drawings?.get(code).then(
        inTurn(showDrawing),
        inTurn(() => setFailed(code)),
      );
  }, [drawings, code, isMissing]);

  if (drawing) {
    return (
      <div className={styles.drawn} style={{ "--own-width": `${drawing.width}px` } as CSSProperties}>
        <TextPicture picture={drawing} />
      </div>
    );
  }
  if (failed === code) return <CodeBlock code={code} language="mermaid" />;
  return <div className={styles.awaited} aria-busy />;
});

/** Of thousands that are the same all are ready at once. The page does other things after so many. */
const shownAtOnce = 20;
let asked = 0;
let turn: Promise<unknown> = Promise.resolve();

function inTurn<Value>(show: (value: Value) => void): (value: Value) => Promise<void> {
  return async (value) => {
    if (asked++ % shownAtOnce === 0) turn = turn.then(() => sleep(0));
    await turn;
    show(value);
  };
}
