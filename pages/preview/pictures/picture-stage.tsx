import { type PointerEvent, type SyntheticEvent, useEffect, useRef } from "react";
import type { Picture } from "./picture";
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
  const stage = useRef<HTMLDivElement>(null);
  const latest = useRef({ view, onView });
  useEffect(() => {
    latest.current = { view, onView };
  });

  useEffect(() => {
    const element = stage.current!;
    const zoom = (event: WheelEvent) => {
      event.preventDefault();
      const { left, top, width, height } = element.getBoundingClientRect();
      const point = { x: event.clientX - left - width / 2, y: event.clientY - top - height / 2 };
      latest.current.onView(zoomPicture(latest.current.view, Math.exp(-event.deltaY / 400), point));
    };
    element.addEventListener("wheel", zoom, { passive: false });
    return () => element.removeEventListener("wheel", zoom);
  }, []);

  const move = ({ buttons, movementX, movementY }: PointerEvent) => {
    if (buttons !== 1 || view.scale === 1) return;
    onView({ ...view, x: view.x + movementX, y: view.y + movementY });
  };
  const { scale, turns, x, y } = view;
  return (
    <div ref={stage} className={styles.stage} onClick={onLeave}>
      <img
        className={styles.picture}
        src={picture.url}
        alt={picture.alt ?? ""}
        draggable={false}
        data-lying={turns % 2 !== 0 || undefined}
        data-zoomed={scale > 1 || undefined}
        style={{ transform: `translate(${x}px, ${y}px) scale(${scale}) rotate(${turns / 4}turn)` }}
        onClick={stay}
        onDoubleClick={() => onView(scale > 1 ? { ...wholePicture, turns } : zoomPicture(view, 2))}
        onPointerDown={({ currentTarget, pointerId }) => currentTarget.setPointerCapture(pointerId)}
        onPointerMove={move}
      />
    </div>
  );
}

function stay(event: SyntheticEvent): void {
  event.stopPropagation();
}
