import { noop } from "#/base/noop";
import { type Picture, pictureFileName } from "#/pages/preview/pictures/picture";
import { savePicture } from "#/pages/preview/pictures/save-picture";
import type { PageTranslate } from "#/texts/page-texts";
import { turnedPicture } from "./edited-picture";

/** Saves a picture as it is turned, or as it came where no page may read it. */
export async function saveEditedPicture(
  picture: Picture,
  turns: number,
  shown: HTMLImageElement,
  t: PageTranslate,
): Promise<void> {
  let { url } = picture;
  if (turns !== 0) {
    try {
      url = await toDataUrl(await turnedPicture(url, turns, shown));
    } catch (error) {
      console.warn("[image editor] a picture is saved as it came", error);
    }
  }
  const named = { url, attachment: { name: pictureFileName(picture) } };
  await savePicture(named, t, noop, "imageEditor.messages.downloadError");
}

/** The host can't reach what only this page holds. */
function toDataUrl(image: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error!);
    reader.readAsDataURL(image);
  });
}
