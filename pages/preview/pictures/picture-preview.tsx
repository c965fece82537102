import type { PreviewKind } from "../preview-kind";
import { previewSource } from "../preview-source";
import { PictureGallery } from "./picture-gallery";

/** One picture or several. A click on one that stands alone in an answer changes it, as on any that its text names. */
export const picturePreview: PreviewKind = (data, place) => {
  const urls = [data]
    .flat()
    .filter((source) => typeof source === "string")
    .map((source) => previewSource(source, "image", place));
  if (urls.length === 0) return undefined;
  return {
    view: (
      <PictureGallery
        pictures={urls.map((url) => ({ url }))}
        editsOnClick={place.kind === "answer" && urls.length === 1}
      />
    ),
    download: urls.length === 1 ? ["media", urls[0]!] : ["multimedia", urls, place.name],
  };
};
