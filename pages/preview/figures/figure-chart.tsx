import { useEffect, useRef, useState } from "react";
import { failureText } from "#/pages/client/failure-text";
import { Button } from "#/pages/kit/button";
import { Note } from "#/pages/kit/note";
import { Skeleton } from "#/pages/kit/skeleton";
import { toast } from "#/pages/kit/toast";
import { useI18n, useLanguage, useTranslate } from "#/pages/kit/use-translate";
import type { PageTranslate } from "#/texts/page-texts";
import type { Chart } from "./chart";
import { ChartFrame } from "./chart-frame";
import { chartLocale } from "./chart-language";
import { withBorders } from "./chart-sources";
import styles from "./figure.module.css";

interface FigureChartProps {
  readonly chart: Chart;
  readonly title: string;
  /** The addresses that the chart may ask. They stay the same while it is shown. */
  readonly network: readonly string[];
  /** Gets the frame when there is something to take pictures of, and nothing when there isn't any more. */
  readonly onDrawn: (frame: ChartFrame | undefined) => void;
  readonly onRetry: () => void;
}

const config = {
  displayModeBar: false,
  displaylogo: false,
  responsive: true,
  scrollZoom: false,
  showTips: false,
};

/** A chart that tells its values where one points. */
export function FigureChart({ chart, title, network, onDrawn, onRetry }: FigureChartProps) {
  const t = useTranslate();
  const i18n = useI18n();
  const language = useLanguage();
  const place = useRef<HTMLDivElement>(null);
  const shown = useRef<ChartFrame>(null);
  const [state, setState] = useState<"loading" | "drawn" | { readonly reason: string | undefined }>(
    "loading",
  );
  const [reachable] = useState(network);

  useEffect(() => {
    let isHinted = false;
    const frame = new ChartFrame(reachable, {
      onDrawn() {
        setState("drawn");
        onDrawn(frame);
      },
      onFailed: (reason) => setState({ reason }),
      onZoomed() {
        if (!isHinted) toast.info(i18n.t$.peek()("plotlyFigure.messages.doubleClickToZoomBack"));
        isHinted = true;
      },
    });
    place.current!.append(frame.element);
    shown.current = frame;
    return () => {
      frame.dispose();
      onDrawn(undefined);
    };
  }, [reachable, onDrawn, i18n]);

  useEffect(() => {
    let isWanted = true;
    withBorders(chart).then(
      (whole) => {
        if (isWanted) shown.current!.draw(whole, { ...config, ...chartLocale(language) });
      },
      (error: unknown) => {
        if (isWanted) setState({ reason: failureText(error, i18n.t$.peek()) });
      },
    );
    return () => {
      isWanted = false;
    };
  }, [chart, language, i18n]);

  return (
    <div ref={place} className={styles.chart} data-drawn={state === "drawn" || undefined} aria-label={title}>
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
          {reasonText(state.reason, t)}
        </Note>
      )}
    </div>
  );
}

/** The renderer names addresses that it couldn't reach, which tells nobody anything. */
function reasonText(reason: string | undefined, t: PageTranslate): string {
  if (!reason) return t("plotlyFigure.messages.loadChartRendererFailed");
  return /https?:/.test(reason) ? t("errorMessage.noConnection") : reason;
}
