import { useMemo } from "react";
import { fieldsOf } from "#/base/read-fields";
import { plainText } from "#/base/read-options";
import { lazyModule } from "#/pages/kit/lazy-module";
import { Note } from "#/pages/kit/note";
import { Skeleton } from "#/pages/kit/skeleton";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { ToolCallBubble } from "./bubble";
import { HeavyPiece } from "./heavy-piece";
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
  return (
    <div className={styles.place}>
      <HeavyPiece weight={4} lines={15}>
        {View && figure ? <View spec={figure} /> : <Skeleton lines={5} />}
      </HeavyPiece>
    </div>
  );
}
