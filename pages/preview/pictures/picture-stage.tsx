/*
 * Shows one picture under a transform built from a view that the parent owns. Wheel, drag and
 * double-click each work out a new view and hand it to onView; nothing here stores it, so the
 * picture moves once the parent passes the new view back. The wheel listener is attached by hand
 * and reaches the current props through a ref.
 */
import { type PointerEvent, type SyntheticEvent, useEffect, useRef } from "react";
import { usePointerDrag } from "#/pages/kit/use-pointer-drag";
import type { Picture } from "./picture";
import { PictureImage } from "./picture-image";
import { usePictureLoading } from "./picture-loading";
import { type PictureView, wholePicture, zoomPicture } from "./picture-view";
import styles from "./picture-stage.module.css";

interface PictureStageProps {
  readonly picture: Picture;
  readonly view: PictureView;
  readonly onView: (view: PictureView) => void;
  /** A click beside the picture. */
  readonly onLeave: () => void;
}

/** One picture that the pointer moves and the wheel zooms. */
export function PictureStage({ picture, view, onView, onLeave }: PictureStageProps) {
  const loading = usePictureLoading(picture.url);
  const stage = useRef<HTMLDivElement>(null);
  // The wheel listener is attached once, on mount, and would go on zooming from the first view;
  // this ref, rewritten after each render, gives it the current one.
  const latest = useRef({ view, onView });
  useEffect(() => {
    latest.current = { view, onView };
  });

  useEffect(() => {
    const element = stage.current!;
    const zoom = (event: WheelEvent) => {
      event.preventDefault();
      const { left, top, width, height } = element.getBoundingClientRect();
      // Measured from the middle of the stage, as zoomPicture expects: 600 across a stage 800 wide
      // becomes 200.
      const point = { x: event.clientX - left - width / 2, y: event.clientY - top - height / 2 };
      // A deltaY of -100 gives exp(0.25), about 1.28, and one of 100 its inverse, so equal ways up
      // and down cancel out within the limits of the scale.
      latest.current.onView(zoomPicture(latest.current.view, Math.exp(-event.deltaY / 400), point));
    };
    // Not passive, since preventDefault has no effect in a passive listener and the page could
    // scroll along.
    element.addEventListener("wheel", zoom, { passive: false });
    return () => element.removeEventListener("wheel", zoom);
  }, []);

  const startMove = usePointerDrag({
    onStart: () => ({ x: 0, y: 0 }),
    // It may be zoomed meanwhile, so each step counts by itself.
    onMove(way, last) {
      if (view.scale > 1) onView({ ...view, x: view.x + way.x - last.x, y: view.y + way.y - last.y });
      Object.assign(last, way);
    },
  });
  function press(event: PointerEvent<HTMLElement>): void {
    event.currentTarget.setPointerCapture(event.pointerId); // released beside the picture, it is no click there
    startMove(event);
  }
  const { scale, turns, x, y } = view;
  return (
    <div ref={stage} className={styles.stage} onClick={onLeave}>
      <PictureImage
        picture={loading}
        className={styles.picture}
        alt={picture.alt}
        draggable={false}
        data-status={loading.status}
        data-lying={turns % 2 !== 0 || undefined}
        data-zoomed={scale > 1 || undefined}
        style={{ transform: `translate(${x}px, ${y}px) scale(${scale}) rotate(${turns / 4}turn)` }}
        onClick={stay}
        onDoubleClick={() => onView(scale > 1 ? { ...wholePicture, turns } : zoomPicture(view, 2))}
        onPointerDown={press}
      />
    </div>
  );
}

/**
 * Keeps a click on the picture from rising to the stage, where it would count as one beside it and
 * call onLeave.
 */
function stay(event: SyntheticEvent): void {
  event.stopPropagation();
}
