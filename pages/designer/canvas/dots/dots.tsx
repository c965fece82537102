import { useEffect, useId, useRef } from "react";
import { observe } from "#/base/cell";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../designer-context";
import { zoomLook } from "../nodes/detail-level";
import styles from "./dots.module.css";

/** How far they are apart on the canvas. */
const gap = 13;

/** The dots behind a flow, which nobody sees from far away. */
export function Dots() {
  return useValue(zoomLook(useDesigner()).detail$) === "full" && <NearDots />;
}

/** They are painted anew when they grow. While the view is only shifted, the browser shifts one painting of them. */
function NearDots() {
  const designer = useDesigner();
  const { viewport$ } = designer.view;
  const zoom = useValue(zoomLook(designer).zoom$);
  const id = useId();
  const place = useRef<HTMLDivElement>(null);
  const distance = gap * zoom;
  useEffect(
    () =>
      observe(viewport$, (viewport) => {
        const { x, y } = viewport ?? { x: 0, y: 0 };
        place.current!.style.transform = `translate(${x % distance}px, ${y % distance}px)`;
      }),
    [viewport$, distance],
  );
  return (
    <div ref={place} className={styles.dots} aria-hidden>
      <svg width="100%" height="100%">
        <pattern id={id} width={distance} height={distance} patternUnits="userSpaceOnUse">
          <circle cx={zoom / 2} cy={zoom / 2} r={zoom / 2} />
        </pattern>
        <rect width="100%" height="100%" fill={`url(#${id})`} />
      </svg>
    </div>
  );
}
