/*
 * Offers a chart for download as PNG, JPEG or WebP in three scales, or as SVG at scale 1. A click
 * goes to save, which has takePicture draw the picture, hands the URL it gets to saveToService and
 * reports the outcome in a toast. All items share one useAction, whose isBusy shows on the button
 * that opens the menu.
 */
import { saveToService } from "#/pages/client/save-to/page-save-to";
import { IconButton } from "#/pages/kit/icon-button";
import { Menu, MenuContent, MenuItem, MenuTrigger, Submenu } from "#/pages/kit/menu";
import { toast } from "#/pages/kit/toast";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import type { PictureOrder } from "./chart-script";
import { figureFileName } from "./figure-title";

interface FigureMenuProps {
  readonly title: string;
  /** Absent while there is no chart yet. */
  readonly takePicture: ((order: Pick<PictureOrder, "format" | "scale">) => Promise<string>) | undefined;
}

const scales = [1, 2, 3] as const;

/** Saves a chart as a picture, in the size that one needs. */
export function FigureMenu({ title, takePicture }: FigureMenuProps) {
  const t = useTranslate();
  const { isBusy, run } = useAction();

  function save(format: PictureOrder["format"], scale: number): void {
    // Without a chart the menu still opens, and a click ends here with a warning.
    if (!takePicture) return toast.warning(t("plotlyFigure.messages.chartNotReady"));
    const names = { format: format.toUpperCase(), scale };
    // Scale 1 has messages of its own that name no scale: PNG at 2 takes exportedFigureAtScale,
    // SVG at 1 takes exportedFigure.
    const size = scale > 1 ? "AtScale" : "";
    const picture = async () => {
      const url = await takePicture({ format, scale });
      // A chart titled "Sales: Q1/Q2" is saved as "Sales-_Q1-Q2.png".
      const { status } = await saveToService.save("media", url, `${figureFileName(title)}.${format}`);
      // Any other status passes without a toast.
      if (status === "saved") toast.success(t(`plotlyFigure.messages.exportedFigure${size}`, names));
    };
    const failure = t(`plotlyFigure.messages.exportFigureFailed${size}`, names);
    void run(picture, { failed: (reason) => `${failure}: ${reason}` });
  }

  const sizes = (format: PictureOrder["format"]) =>
    scales.map((scale) => (
      <MenuItem key={scale} onClick={() => save(format, scale)}>
        {t(`plotlyFigure.toolbar.scale${scale}x`)}
      </MenuItem>
    ));
  return (
    <Menu>
      <MenuTrigger
        render={
          <IconButton
            label={t("plotlyFigure.toolbar.exportImage")}
            icon="i-hugeicons:download-04"
            busy={isBusy}
          />
        }
      />
      <MenuContent align="end">
        <Submenu label={t("plotlyFigure.toolbar.exportPng")}>{sizes("png")}</Submenu>
        <MenuItem onClick={() => save("svg", 1)}>{t("plotlyFigure.toolbar.exportSvg")}</MenuItem>
        <Submenu label={t("plotlyFigure.toolbar.exportJpeg")}>{sizes("jpeg")}</Submenu>
        <Submenu label={t("plotlyFigure.toolbar.exportWebp")}>{sizes("webp")}</Submenu>
      </MenuContent>
    </Menu>
  );
}
