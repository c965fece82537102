import { useEffect, useState } from "react";
import { CachedLoader } from "#/base/cached-loader";
import { useDarkMode } from "#/pages/kit/theme/theme-context";
import type { Picture } from "../pictures/picture";
import { CodeBlock } from "./code-block";
import styles from "./diagram.module.css";
import { TextPicture } from "./text-picture";

/** Drawn diagrams by their source, to be there at once when their place comes into sight again. */
const drawings = { light: drawingsFor(false), dark: drawingsFor(true) };

function drawingsFor(isDark: boolean): CachedLoader<string, Picture> {
  const draw = async (source: string) => (await import("./diagram-drawer")).drawDiagram(source, isDark);
  return new CachedLoader(draw, { capacity: 100 });
}

interface DiagramProps {
  readonly code: string;
  /** More of the source is on its way. */
  readonly isOpen: boolean;
}

/** A diagram by its source, which stands in its place when it can't be drawn. */
export function Diagram({ code, isOpen }: DiagramProps) {
  const loader = drawings[useDarkMode() ? "dark" : "light"];
  const drawing = isOpen ? undefined : loader.peek(code);
  const [failed, setFailed] = useState<string>();
  const [, showDrawing] = useState<Picture>();
  const isMissing = !isOpen && !drawing && failed !== code;
  useEffect(() => {
    if (isMissing) loader.get(code).then(showDrawing, () => setFailed(code));
  }, [loader, code, isMissing]);

  if (drawing) return <TextPicture picture={drawing} />;
  if (failed === code) return <CodeBlock code={code} language="mermaid" />;
  return <div className={styles.awaited} aria-busy />;
}
