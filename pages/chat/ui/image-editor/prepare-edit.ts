/*
 * Turns an edit into the text and the attachments of a message. The picture comes first: by
 * reference if it isn't turned, otherwise as an upload of the turned copy. A second upload with
 * the strokes drawn on it follows if there are strokes and both sizes are known. The text is built
 * last, because it depends on whether that second picture exists. Uploads run one after another,
 * and a failure in any step rejects the whole call.
 */
import type { AttachmentRef } from "#/pages/client/records/part";
import type { Picture } from "#/pages/preview/pictures/picture";
import type { PageTranslate } from "#/texts/page-texts";
import { buildImageEditPrompt, type EditRequest } from "./edit-instruction";
import { annotatedPicture, naturalSize, turnedPicture } from "./edited-picture";
import type { EditorConversation, UploadPhase } from "./editor-conversation";
import { boundsOf, type MaskStroke } from "./mask-strokes";
import { type Size, turnSize } from "./size";

/** What is to be changed, as the user has left it. */
export interface PictureEdit extends Pick<EditRequest, "tool" | "prompt" | "outpaint"> {
  readonly picture: Picture;
  readonly turns: number;
  readonly strokes: readonly MaskStroke[];
  /** The element that shows the picture, and how large it does. */
  readonly shown: HTMLImageElement;
  readonly shownSize: Size | undefined;
}

export type EditPhase = "submitting" | UploadPhase;

interface PreparedEdit {
  readonly input: string;
  readonly attachments: readonly AttachmentRef[];
}

/** Uploads what the assistant is to see, and writes down what it is to do. */
export async function prepareEdit(
  edit: PictureEdit,
  conversation: Pick<EditorConversation, "upload">,
  t: PageTranslate,
  onPhase: (phase: EditPhase) => void,
): Promise<PreparedEdit> {
  const { picture, turns, strokes, shown, shownSize } = edit;
  const upload = async (image: Blob): Promise<AttachmentRef> => {
    // The subtype becomes the file's extension: "image/jpeg" gives image.jpg, "image/svg+xml"
    // gives image.svg since the match stops at the plus sign, and a type that doesn't match gives
    // image.png.
    const [, type = "png"] = /^image\/(\w+)/.exec(image.type) ?? [];
    const file = new File([image], `image.${type === "jpeg" ? "jpg" : type}`, { type: image.type });
    const url = await conversation.upload(file, onPhase);
    // The upload reports phases of its own, so the phase is set back for the steps that follow.
    onPhase("submitting");
    return { url };
  };

  const attachments = [
    turns === 0 ? referenceTo(picture) : await upload(await turnedPicture(picture.url, turns, shown)),
  ];
  const natural = turnSize(naturalSize(shown), turns);
  const isKnown = natural.width > 0 && natural.height > 0;
  const isAnnotated = strokes.length > 0 && isKnown && shownSize !== undefined;
  if (isAnnotated) {
    // Strokes are in pixels of the screen and have to grow with the picture: 2000 x 1000 shown as
    // 500 x 250 gives 4. The mean of both sides evens out rounding. `shownSize` has to be that of
    // the turned picture, as `natural` is.
    const scale = (natural.width / shownSize.width + natural.height / shownSize.height) / 2;
    const annotation = { strokes, turns, size: natural, scale };
    attachments.push(await upload(await annotatedPicture(picture.url, annotation)));
  }
  const request = {
    ...edit,
    bounds: boundsOf(strokes),
    isAnnotated,
    natural: isKnown ? natural : undefined,
  };
  return { input: buildImageEditPrompt(request, t), attachments };
}

function referenceTo({ url, attachment: { path, url: ownUrl } = {} }: Picture): AttachmentRef {
  // The attachment's own url wins. The picture's url is used only if there is no path either, so a
  // path can go alone.
  const address = ownUrl ?? (path ? undefined : url);
  return { ...(path && { path }), ...(address && { url: address }) };
}
