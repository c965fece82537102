import clsx from "clsx";
import type { CSSProperties, ReactNode } from "react";
import { useValue } from "#/pages/kit/use-value";
import { useAnyDesigner } from "../designer-context";
import { detailClasses, zoomLook } from "./detail-level";
import styles from "./zoom-frame.module.css";

/** Tells the style sheets from how far away people look at a canvas, so that no node has to draw itself anew. */
export function ZoomFrame({ children }: { readonly children: ReactNode }) {
  const { detail$, pixel$ } = zoomLook(useAnyDesigner());
  const style = { "--pixel": `${useValue(pixel$)}px` } as CSSProperties;
  return (
    <div className={clsx(styles.frame, detailClasses[useValue(detail$)])} style={style}>
      {children}
    </div>
  );
}
