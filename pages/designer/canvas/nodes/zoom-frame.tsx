import clsx from "clsx";
import type { CSSProperties, ReactNode } from "react";
import { useValue } from "#/pages/kit/use-value";
import { useAnyDesigner } from "../designer-context";
import { detailClasses, zoomLook } from "./detail-level";
import styles from "./zoom-frame.module.css";

interface ZoomFrameProps {
  /** A block by itself is there to be edited, however much of it there is: it shows all its rows from any distance. */
  readonly isBlock: boolean;
  readonly children: ReactNode;
}

/** Tells the style sheets from how far away people look at a canvas, so that no node has to draw itself anew. */
export function ZoomFrame({ isBlock, children }: ZoomFrameProps) {
  const { detail$, pixel$ } = zoomLook(useAnyDesigner());
  const detail = useValue(detail$);
  const style = { "--pixel": `${useValue(pixel$)}px` } as CSSProperties;
  return (
    <div className={clsx(styles.frame, !isBlock && detailClasses[detail])} style={style}>
      {children}
    </div>
  );
}
