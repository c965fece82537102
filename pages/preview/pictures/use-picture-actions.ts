import { useRef, useState } from "react";
import { useTranslate } from "#/pages/kit/use-translate";
import type { Picture } from "./picture";
import { copyPicture, copyPictureLink, savePicture } from "./save-picture";

type PictureAction = "copy" | "save" | "copy-link";

interface RunningAction {
  readonly action: PictureAction;
  readonly url: string;
  /** How much of a picture has been saved, where that is known. */
  readonly percent?: number | undefined;
}

export interface PictureActions {
  /** Only one runs at a time; meanwhile others do nothing. */
  readonly run: (action: PictureAction, picture: Picture) => void;
  readonly running: RunningAction | undefined;
}

export function usePictureActions(): PictureActions {
  const t = useTranslate();
  const [running, setRunning] = useState<RunningAction>();
  const isRunning = useRef(false);

  async function run(action: PictureAction, picture: Picture): Promise<void> {
    const { url } = picture;
    if (isRunning.current) return;
    isRunning.current = true;
    setRunning({ action, url });
    if (action === "copy") await copyPicture(url, t);
    else if (action === "copy-link") await copyPictureLink(url, t);
    else await savePicture(picture, t, (percent) => setRunning({ action, url, percent }));
    isRunning.current = false;
    setRunning(undefined);
  }
  return { run: (action, picture) => void run(action, picture), running };
}
