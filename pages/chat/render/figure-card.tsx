import { type ReactNode, useEffect, useMemo, useRef, useState } from "react";
import { fieldsOf } from "#/base/read-fields";
import { plainText } from "#/base/read-options";
import { lazyModule } from "#/pages/kit/lazy-module";
import { Note } from "#/pages/kit/note";
import { Skeleton } from "#/pages/kit/skeleton";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { watchNearness } from "#/pages/kit/watch-nearness";
import type { ToolCallBubble } from "./bubble";
import { useRoom } from "./heavy-piece";
import { useMessageContext } from "./message-context";
import styles from "./figure-card.module.css";

const useFigures = lazyModule(() => import("#/pages/preview/figures/figure-view"));

/** A chart that a tool has drawn. Until it can be shown, its place stays free. */
export function FigureCard({ bubble }: { readonly bubble: ToolCallBubble }) {
  const t = useTranslate();
  const { figureOf$ } = useMessageContext();
  const outputId = plainText(fieldsOf(bubble.call.output).outputId);
  const figure = useValue(useMemo(() => figureOf$(outputId), [figureOf$, outputId]));
  const View = useFigures()?.FigureView;
  if (figure === "missing") return <Note tone="danger">{t("plotlyFigure.messages.renderFigureFailed")}</Note>;
  return <ChartPlace>{View && figure && <View spec={figure} />}</ChartPlace>;
}

/** Each chart takes a process of its own, so of more than a message has room for, only those near the reader have one. */
function ChartPlace({ children }: { readonly children: ReactNode }) {
  const hasRoom = useRoom(4);
  const place = useRef<HTMLDivElement>(null);
  const [isNear, setNear] = useState(false);
  useEffect(() => {
    if (hasRoom) return;
    return watchNearness(
      place.current!,
      1000,
      () => setNear(true),
      () => setNear(false),
    );
  }, [hasRoom]);
  return (
    <div ref={place} className={styles.place}>
      {((hasRoom || isNear) && children) || <Skeleton lines={5} />}
    </div>
  );
}
