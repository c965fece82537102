import { useEffect, useLayoutEffect, useRef, useState } from "react";
import type { FigureSpec } from "#/contracts/chat-data/figure";
import { failureText } from "#/pages/client/failure-text";
import { Button } from "#/pages/kit/button";
import { Note } from "#/pages/kit/note";
import { Skeleton } from "#/pages/kit/skeleton";
import { toast } from "#/pages/kit/toast";
import { useI18n, useLanguage, useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { PageTranslate } from "#/texts/page-texts";
import type { Chart } from "./chart";
import type { ChartFrame } from "./chart-frame";
import { chartLocale } from "./chart-language";
import { leaveChart, moveFrame, openChart } from "./left-charts";
import styles from "./figure.module.css";

interface FigureChartProps {
  readonly title: string;
  readonly figure: FigureSpec;
  readonly chart: Chart;
  readonly theme: string;
  /** The addresses that the chart may ask. They stay the same while it is shown. */
  readonly network: readonly string[];
  /** Gets the frame when there is something to take pictures of, and nothing when there isn't any more. */
  readonly onDrawn: (frame: ChartFrame | undefined) => void;
  readonly onRetry: () => void;
}

/** A chart that tells its values where one points. */
export function FigureChart({ title, figure, chart, theme, network, onDrawn, onRetry }: FigureChartProps) {
  const t = useTranslate();
  const i18n = useI18n();
  const language = useLanguage();
  const place = useRef<HTMLDivElement>(null);
  const [frame] = useState(() => openChart(figure, network));
  const state = useValue(frame.$.state$);

  const newest = useRef(figure);
  useEffect(() => {
    newest.current = figure;
  }, [figure]);
  // Before the place goes from the page, since the frame would go with it.
  useLayoutEffect(() => {
    moveFrame(frame.element, place.current!);
    return () => leaveChart(newest.current, frame);
  }, [frame]);

  useEffect(() => {
    frame.element.setAttribute("aria-label", title);
  }, [frame, title]);

  useEffect(() => {
    void frame.draw(figure, chart, `${theme} ${language}`, chartLocale(language));
  }, [frame, figure, chart, theme, language]);

  useEffect(() => {
    onDrawn(state === "drawn" ? frame : undefined);
    return () => onDrawn(undefined);
  }, [state, frame, onDrawn]);

  useEffect(
    () =>
      frame.$.isZoomed$.subscribe(() =>
        toast.info(i18n.t$.peek()("plotlyFigure.messages.doubleClickToZoomBack")),
      ),
    [frame, i18n],
  );

  return (
    <div ref={place} className={styles.chart} data-drawn={state === "drawn" || undefined}>
      {state === "loading" && <Skeleton lines={5} />}
      {typeof state === "object" && (
        <Note
          tone="danger"
          title={t("plotlyFigure.messages.renderFigureFailed")}
          action={
            <Button small icon="i-hugeicons:refresh" onClick={onRetry}>
              {t("retry")}
            </Button>
          }
        >
          {reasonText(state.error, t)}
        </Note>
      )}
    </div>
  );
}

/** The renderer names addresses that it couldn't reach, which tells nobody anything. */
function reasonText(error: unknown, t: PageTranslate): string {
  if (!error) return t("plotlyFigure.messages.loadChartRendererFailed");
  const text = failureText(error, t);
  return /https?:/.test(text) ? t("errorMessage.noConnection") : text;
}
