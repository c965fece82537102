import { useRef, useState } from "react";
import { useTranslate } from "#/pages/kit/use-translate";
import { type Picture, toImageReference } from "./picture";
import type { PictureOffers } from "./picture-offers";
import { copyPicture, copyPictureLink, savePicture } from "./save-picture";

/** What one can do with a picture, and how that is offered wherever it is shown. */
export const pictureActions = {
  edit: { icon: "i-hugeicons:ai-image-edit", label: "chat.connectorAsyncAction.editImage" },
  quote: { icon: "i-hugeicons:quote-up", label: "chat.connectorAsyncAction.quoteImage" },
  copy: { icon: "i-hugeicons:copy-01", label: "chat.connectorAsyncAction.copyImage" },
  save: { icon: "i-hugeicons:download-04", label: "chat.connectorAsyncAction.downloadImage" },
  "copy-link": { icon: "i-hugeicons:link-01", label: "chat.connectorAsyncAction.copyImageUrl" },
} as const;

export type PictureAction = keyof typeof pictureActions;

/** What is over sooner would only flash. */
const flashMs = 200;

interface RunningAction {
  readonly action: PictureAction;
  readonly url: string;
  /** How much of a picture has been saved, where that is known. */
  readonly percent?: number | undefined;
}

export interface PictureActions {
  readonly can: (action: PictureAction) => boolean;
  /** Only one runs at a time; meanwhile others do nothing. */
  readonly run: (action: PictureAction, picture: Picture) => void;
  /** To be shown while it lasts. */
  readonly running: RunningAction | undefined;
}

/** What can be done with some pictures that are shown together. */
export function usePictureActions(
  pictures: readonly Picture[],
  { quote, edit }: PictureOffers,
): PictureActions {
  const t = useTranslate();
  const [running, setRunning] = useState<RunningAction>();
  const isRunning = useRef(false);

  function work(action: PictureAction, picture: Picture): Promise<void> | void {
    const { url } = picture;
    switch (action) {
      case "edit":
        return edit?.(pictures, pictures.indexOf(picture));
      case "quote":
        return quote?.(toImageReference(picture));
      case "copy":
        return copyPicture(url, t);
      case "save":
        return savePicture(picture, t, (percent) => setRunning((shown) => shown && { ...shown, percent }));
      case "copy-link":
        return copyPictureLink(url, t);
    }
  }
  async function run(action: PictureAction, picture: Picture): Promise<void> {
    if (isRunning.current) return;
    isRunning.current = true;
    const showing = setTimeout(() => setRunning({ action, url: picture.url }), flashMs);
    await work(action, picture);
    clearTimeout(showing);
    isRunning.current = false;
    setRunning(undefined);
  }
  return {
    can: (action) => (action === "edit" ? !!edit : action !== "quote" || !!quote),
    run: (action, picture) => void run(action, picture),
    running,
  };
}
