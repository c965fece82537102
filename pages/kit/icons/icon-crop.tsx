/*
 * Lets the user pick or drop a picture, move and zoom it under a square, and hands that square on
 * as a PNG. The address and the chosen area live in `IconCrop`: `DropArea` supplies a file,
 * `CropEditor` reports the area, and `cutOut` draws it on submission. The address is also the
 * editor's key, so another picture starts with a fresh position and zoom.
 */
import clsx from "clsx";
import { useEffect, useRef, useState } from "react";
import Cropper, { type Area } from "react-easy-crop";
import type iconPicker from "#/texts/source/tables/icon-picker";
import type { Translate } from "#/texts/translate";
import { ActionButton } from "../action-button";
import { Button } from "../button";
import { useFileDrop } from "../use-file-drop";
import { useTranslate } from "../use-translate";
import styles from "./icon-crop.module.css";

interface IconCropProps {
  readonly t: Translate<typeof iconPicker>;
  /** The address of the picture to begin with. */
  readonly defaultImage?: string;
  readonly onUpload: (image: Blob) => void;
}

/** The side of the finished picture, unless the original is smaller. */
const largestSide = 512;

/** Cuts a square out of a picture of the user's. */
export function IconCrop({ t, defaultImage, onUpload }: IconCropProps) {
  const translate = useTranslate();
  // Undefined means that the user has changed nothing, null that the picture was taken away, and a
  // string is the object URL of a picked file.
  const [picked, setPicked] = useState<string | null>();
  const [area, setArea] = useState<Area>();
  // Once the user has taken it away, it doesn't come back.
  const url = picked === undefined ? defaultImage : picked;
  // The cleanup sees the old value, so each object URL is released when another choice replaces it
  // or the component goes. `defaultImage` never gets in here and stays the caller's.
  useEffect(() => () => URL.revokeObjectURL(picked ?? ""), [picked]);

  return (
    <>
      <div className={styles.stage}>
        {url ? (
          <CropEditor key={url} url={url} onArea={setArea} />
        ) : (
          <DropArea label={t("crop-placeholder")} onFile={(file) => setPicked(URL.createObjectURL(file))} />
        )}
      </div>
      <footer className={styles.footer}>
        {url && <Button onClick={() => setPicked(null)}>{t("cancel")}</Button>}
        <ActionButton
          variant="primary"
          disabled={!url || !area}
          action={async () => onUpload(await cutOut(url!, area!))}
          failed={translate("chat.connectorAsyncAction.imageLoadFailed")}
        >
          {t("submit")}
        </ActionButton>
      </footer>
    </>
  );
}

function DropArea({ label, onFile }: { readonly label: string; readonly onFile: (file: Blob) => void }) {
  const area = useRef<HTMLLabelElement>(null);
  // Dropped and picked files both come through here. Only the first counts, and an empty or absent
  // list changes nothing.
  const take = (files: FileList | null) => {
    const file = files?.[0];
    if (file) onFile(file);
  };
  const isOver = useFileDrop(area, ({ files }) => take(files));
  return (
    <label ref={area} className={clsx(styles.drop, isOver && styles.over)}>
      <i className="i-hugeicons:image-add-02" aria-hidden />
      {label}
      <input type="file" accept="image/*" onChange={(event) => take(event.target.files)} />
    </label>
  );
}

const zoomStep = 0.05;
const largestZoom = 3;

function CropEditor({ url, onArea }: { readonly url: string; readonly onArea: (area: Area) => void }) {
  const [position, setPosition] = useState({ x: 0, y: 0 });
  const [zoom, setZoom] = useState(1);
  const frame = useRef<HTMLDivElement>(null);

  // Listens natively because `preventDefault` needs a listener that isn't passive. Capturing stops
  // the event before the Cropper inside could zoom as well.
  useEffect(() => {
    const element = frame.current!;
    // The editor itself answers pinches, which arrive as a wheel with the control key.
    const turn = (event: WheelEvent) => {
      if (event.ctrlKey) return;
      event.preventDefault();
      event.stopPropagation();
      // Only the direction counts: a `deltaY` of 3 or of 120 adds 0.05, so 40 events lead from 1
      // to 3.
      const step = Math.sign(event.deltaY) * zoomStep;
      // The effect runs once, so the zoom must come from the updater; `zoom` itself would stay at
      // 1 in here.
      setZoom((current) => Math.min(Math.max(current + step, 1), largestZoom));
    };
    element.addEventListener("wheel", turn, { capture: true, passive: false });
    return () => element.removeEventListener("wheel", turn, { capture: true });
  }, []);

  return (
    <div className={styles.editor} ref={frame}>
      <Cropper
        image={url}
        aspect={1}
        objectFit="cover"
        showGrid={false}
        crop={position}
        zoom={zoom}
        maxZoom={largestZoom}
        onCropChange={setPosition}
        onZoomChange={setZoom}
        onCropComplete={(_, pixels) => onArea(pixels)}
      />
    </div>
  );
}

async function cutOut(url: string, { x, y, width }: Area): Promise<Blob> {
  const image = new Image();
  // Must be set before `src`. Without it a picture from another origin would taint the canvas, and
  // `convertToBlob` would fail.
  image.crossOrigin = "anonymous";
  image.src = url;
  await image.decode();
  // The width serves for both sides, as the aspect is 1. An area of 800 pixels shrinks to 512,
  // while one of 300 stays 300.
  const side = Math.min(width, largestSide);
  const canvas = new OffscreenCanvas(side, side);
  canvas.getContext("2d")!.drawImage(image, x, y, width, width, 0, 0, side, side);
  return canvas.convertToBlob({ type: "image/png" });
}
