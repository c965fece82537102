/*
 * Shows a chart under its title, with a menu to save it. FigureView first counts the parts of the
 * spec, and mounts Figure if they are few enough. Figure turns the spec into a chart for the
 * current theme, and collects the addresses it refers to for both LoadOnClick and FigureChart.
 * Once FigureChart reports its frame through onDrawn, the menu can take pictures from it.
 */
import { useMemo, useState } from "react";
import { fieldsOf, numberOf } from "#/base/read-fields";
import type { FigureSpec } from "#/contracts/chat-data/figure";
import { deployment } from "#/pages/client/deployment";
import { Note } from "#/pages/kit/note";
import { useDarkMode } from "#/pages/kit/theme/theme-context";
import { useTranslate } from "#/pages/kit/use-translate";
import { LoadOnClick } from "../load-on-click";
import { chartOf } from "./chart";
import type { ChartFrame } from "./chart-frame";
import { addressesIn } from "./chart-sources";
import { FigureChart } from "./figure-chart";
import { FigureMenu } from "./figure-menu";
import { chartTitle } from "./figure-title";
import { hasTooManyParts } from "./too-many-parts";
import styles from "./figure.module.css";

interface FigureProps {
  readonly spec: FigureSpec;
}

/** A chart with its title, to read and to save. */
export function FigureView({ spec }: FigureProps) {
  const t = useTranslate();
  // Counted here and not in Figure, since chartOf would otherwise already have worked through the
  // oversized chart.
  const isUnreadable = useMemo(() => hasTooManyParts(spec), [spec]);
  return isUnreadable ? <Note tone="warning">{t("preview.chart-too-large")}</Note> : <Figure spec={spec} />;
}

function Figure({ spec }: FigureProps) {
  const t = useTranslate();
  const theme = useDarkMode() ? "dark" : "light";
  // Undefined until a chart is drawn, and so is takePicture, by which the menu knows that there is
  // nothing to save yet.
  const [drawn, setDrawn] = useState<ChartFrame>();
  const [attempts, setAttempts] = useState(0);
  const maps = deployment().chartMapURLs;
  const chart = useMemo(() => {
    const { fontFamily } = getComputedStyle(document.body);
    return chartOf(spec, { theme, fontFamily, hasBaseMaps: !!maps });
  }, [spec, theme, maps]);
  const addresses = useMemo(() => addressesIn(chart), [chart]);
  const title = chartTitle(chart.layout) ?? t("plotlyFigure.untitled");
  // Part of the key below, as is attempts: a retry or another list of addresses mounts FigureChart
  // anew instead of updating it.
  const network = [...(maps ?? []), ...addresses];
  const view = (
    <FigureChart
      key={[attempts, ...network].join(" ")}
      title={title}
      figure={spec}
      chart={chart}
      theme={theme}
      network={network}
      onDrawn={setDrawn}
      onRetry={() => setAttempts(attempts + 1)}
    />
  );
  return (
    <figure className={styles.figure}>
      <figcaption className={styles.head}>
        <span className={styles.title} title={title}>
          {title}
        </span>
        <FigureMenu
          title={title}
          takePicture={drawn && ((order) => drawn.takePicture({ ...order, ...pictureSize(spec) }))}
        />
      </figcaption>
      <LoadOnClick address={addresses} isPicture={false}>
        {view}
      </LoadOnClick>
    </figure>
  );
}

/** As large as the figure wants to be, within reason. */
function pictureSize({ figure }: FigureSpec): { readonly width: number; readonly height: number } {
  const { width, height } = fieldsOf(figure.layout);
  // A missing width gives 1200, 300 is raised to 480, and 900.4 is rounded to 900. There is no
  // upper limit here.
  const size = (wanted: unknown, usual: number, least: number) =>
    Math.max(least, Math.round(numberOf(wanted) ?? usual));
  return { width: size(width, 1200, 480), height: size(height, 800, 320) };
}
