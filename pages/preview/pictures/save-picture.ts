/*
 * Copies a picture, copies its link or saves it, and reports the outcome in a toast. Each function
 * first exchanges the address for the one that showing the picture found to work. Copying falls
 * back from the image to its link. Errors are logged and told instead of thrown, so a caller that
 * awaits one of these goes on after a failure too.
 */
import { inOneLine } from "#/base/foreign-text/written-order";
import { noop } from "#/base/noop";
import { generateUuid } from "#/base/uuid";
import { asPixels } from "#/pages/client/pictures/harmless-pictures";
import { saveToService } from "#/pages/client/save-to/page-save-to";
import { copyText } from "#/pages/kit/clipboard-text";
import { toast } from "#/pages/kit/toast";
import type { PageTextKey, PageTranslate } from "#/texts/page-texts";
import { sayWhereSaved } from "../files/say-where-saved";
import { type Picture, pictureFileName } from "./picture";
import { pictureSource } from "./picture-source";

// What one does with a picture. Each tells how it went, in the place of what it said the last time.

/** A picture that can't be read, only shown, leaves its address on the clipboard. */
export async function copyPicture(url: string, t: PageTranslate): Promise<void> {
  try {
    await saveToService.copyMedia(await asPixels(pictureSource(url)));
    toast.success(t("chat.connectorAsyncAction.copyImageSuccess"), { key: "picture-copy" });
  } catch (error) {
    console.warn("[pictures] a picture could not be copied", error);
    // Hands over its own failure text, so that if the link can't be copied either, the user reads
    // that copying the image failed, which is what was asked for.
    await copyPictureLink(url, t, "chat.connectorAsyncAction.copyImageFailed");
  }
}

export async function copyPictureLink(
  url: string,
  t: PageTranslate,
  failure: PageTextKey = "chat.connectorAsyncAction.copyImageUrlFailed",
): Promise<void> {
  try {
    await copyText(inOneLine(pictureSource(url)));
    toast.success(t("chat.connectorAsyncAction.copyImageUrlSuccess"), { key: "picture-copy" });
  } catch (error) {
    console.warn("[pictures] a link could not be copied", error);
    toast.error(t(failure), { key: "picture-copy" });
  }
}

export async function savePicture(
  picture: Picture,
  t: PageTranslate,
  onProgress: (percent: number | undefined) => void = noop,
  failure: PageTextKey = "chat.connectorAsyncAction.downloadImageFailed",
): Promise<void> {
  // Progress arrives for other saves as well; this id, sent along with the request, picks out the
  // reports that belong to this one.
  const operationId = generateUuid();
  // Subscribed before the save begins, so that its first reports aren't missed.
  const stop = saveToService.onSaveProgress((progress) => {
    if (progress.operationId === operationId) onProgress(progress.percent);
  });
  try {
    const options = { suggestedName: pictureFileName(picture), operationId };
    sayWhereSaved(await saveToService.save("media", pictureSource(picture.url), options), "picture", t);
  } catch (error) {
    console.warn("[pictures] a picture could not be saved", error);
    toast.error(t(failure), { key: "picture-save" });
  } finally {
    // Runs after success and failure alike; otherwise each save would leave a listener behind.
    stop();
  }
}
