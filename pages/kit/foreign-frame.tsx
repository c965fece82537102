import clsx from "clsx";
import { useEffect, useMemo, useRef, useState } from "react";
import { fieldsOf, numberOf } from "#/base/read-fields";
import { ForeignDocument, type ForeignFile } from "#/pages/client/foreign-documents/foreign-document";
import { wantedOrigin } from "#/pages/client/foreign-documents/wanted-hosts";
import { hasOwnGround } from "./own-ground";
import { StoppedContent } from "./stopped-content";
import { useDarkMode } from "./theme/theme-context";
import styles from "./foreign-frame.module.css";

interface ForeignFrameProps {
  /** A document that may come from anybody. */
  readonly html: string;
  /** Names the frame for those who can't see it. */
  readonly title: string;
  /** Addresses whose origins the document may reach; by default it has no network. */
  readonly network?: readonly string[];
  /** Hears how high the document is, in pixels, whenever that changes. */
  readonly onHeight?: (height: number) => void;
  /** Hears of each origin that the document has wanted to reach and may not. */
  readonly onRefused?: (origin: string) => void;
  /** Gets the files that the user takes from the document. */
  readonly onFile?: (file: ForeignFile) => void;
}

/** Whatever a document says of its height, it gets no more. */
const highest = 20_000;

/** The colours in which a document is shown. One with a ground of its own reckons with the black words of any browser. */
export function useColorScheme(html: string): "light" | "dark" {
  const isDark = useDarkMode();
  const isGrounded = useMemo(() => hasOwnGround(html), [html]);
  return isDark && !isGrounded ? "dark" : "light";
}

/** Shows a document from outside. Its scripts run, and reach nothing of ours; its links open outside the page. */
export function ForeignFrame({ html, title, network, onHeight, onRefused, onFile }: ForeignFrameProps) {
  const colorScheme = useColorScheme(html);
  const place = useRef<HTMLDivElement>(null);
  const shown = useRef<ForeignDocument>(null);
  const [stopped, setStopped] = useState<string>();
  const isStopped = stopped === html;
  const newest = useRef({ colorScheme, onHeight, onRefused, onFile } as const);
  useEffect(() => {
    newest.current = { colorScheme, onHeight, onRefused, onFile };
  });
  const reachable = network?.join(" ") || undefined;

  useEffect(() => {
    if (isStopped) return undefined;
    const content = { html, network: reachable?.split(" "), colorScheme: newest.current.colorScheme };
    const document = new ForeignDocument(content, {
      onMessage(message) {
        const { kind, ...news } = fieldsOf(message);
        const height = numberOf(news.height) ?? 0;
        const wanted = wantedOrigin(message);
        if (kind === "height" && height > 0) newest.current.onHeight?.(Math.min(Math.ceil(height), highest));
        else if (wanted) newest.current.onRefused?.(wanted);
      },
      onFile: (file) => newest.current.onFile?.(file),
      onFlood: () => setStopped(html),
    });
    document.element.title = title;
    place.current?.append(document.element);
    shown.current = document;
    return () => document.dispose();
  }, [html, reachable, title, isStopped]);

  useEffect(() => shown.current?.post({ colorScheme }), [colorScheme]);

  if (isStopped) return <StoppedContent onStart={() => setStopped(undefined)} />;
  return <div ref={place} className={clsx("holds-frame", styles.frame)} data-scheme={colorScheme} />;
}
