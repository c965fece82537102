import clsx from "clsx";
import { type CSSProperties, type ReactNode, use, useState } from "react";
import { InSteps } from "#/pages/kit/in-steps";
import { lazyView } from "#/pages/kit/lazy-module";
import { useIsCoarseMobile } from "#/pages/kit/use-is-coarse-mobile";
import { LoadOnClick } from "../load-on-click";
import { type Picture, pictureKeys } from "./picture";
import { gridAspectRatio } from "./picture-grid";
import { PictureOffersContext } from "./picture-offers";
import { PictureTile } from "./picture-tile";
import { usePictureActions } from "./use-picture-actions";
import styles from "./picture-gallery.module.css";

const PictureViewer = lazyView(async () => (await import("./picture-viewer")).PictureViewer);

/** A place of a gallery: the picture at this position, or something else that stands there. */
export type GalleryPlace = number | { readonly key: string; readonly content: ReactNode };

const mostShown = 4;

interface PictureGalleryProps {
  readonly pictures: readonly Picture[];
  /** By default one for each picture, as far as there is room for them. */
  readonly places?: readonly GalleryPlace[] | undefined;
  /** Small ones in a row, as files are shown; by default as large as they deserve. */
  readonly isStrip?: boolean;
  /** A click edits the picture instead of showing it large, where there is an editor and room for it. */
  readonly editsOnClick?: boolean;
  /** By which scripts from outside find each picture. */
  readonly testId?: string | undefined;
  /** The same for the place of each picture. */
  readonly placeTestId?: string | undefined;
}

/** One or more pictures, each with what one can do with it. A click shows them all, large. */
export function PictureGallery(props: PictureGalleryProps) {
  const { pictures, isStrip = false, editsOnClick = false, testId, placeTestId } = props;
  const offers = use(PictureOffersContext);
  const isPhone = useIsCoarseMobile();
  const keys = pictureKeys(pictures);
  /** The picture that is shown large. Others may come before it meanwhile. */
  const [openKey, setOpenKey] = useState<string>();
  const open = openKey === undefined ? -1 : keys.indexOf(openKey);
  const actions = usePictureActions(pictures, offers);
  const { places = pictures.slice(0, mostShown).map((_, index) => index) } = props;
  const layout = isStrip ? styles.strip : places.length === 1 ? styles.single : styles.grid;
  const style = { "--grid-ratio": gridAspectRatio(pictures) };
  const show = (index: number) =>
    editsOnClick && !isPhone && actions.can("edit")
      ? actions.run("edit", pictures[index]!)
      : setOpenKey(keys[index]);
  return (
    <div className={clsx(styles.gallery, layout)} style={style as CSSProperties}>
      <InSteps
        items={places}
        lines={10}
        step={20}
        draw={(place, position) =>
          typeof place === "number" ? (
            <LoadOnClick key={keys[place]} address={pictures[place]!.url} isFromText={false}>
              <PictureTile
                picture={pictures[place]!}
                hidden={!props.places && position === places.length - 1 ? pictures.length - places.length : 0}
                actions={actions}
                testId={testId}
                placeTestId={placeTestId}
                onOpen={() => show(place)}
              />
            </LoadOnClick>
          ) : (
            <div key={place.key} className={styles.tile}>
              {place.content}
            </div>
          )
        }
      />
      {open >= 0 && (
        <PictureViewer
          pictures={pictures}
          index={open}
          actions={actions}
          testId={testId}
          onIndex={(index) => setOpenKey(keys[index])}
          onClose={() => setOpenKey(undefined)}
        />
      )}
    </div>
  );
}
