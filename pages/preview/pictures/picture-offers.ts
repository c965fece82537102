import { createContext } from "react";
import type { AttachmentRef } from "#/pages/client/records/part";
import type { Picture } from "./picture";

/** What one can do with the pictures of a page besides what one can do with any. */
export interface PictureOffers {
  /** Takes a picture over into what the user writes. */
  readonly quote?: (image: AttachmentRef) => void;
  /** Lays a picture on a drag that has begun, so that it can be dropped there. */
  readonly drag?: (data: DataTransfer, image: AttachmentRef) => void;
  /** Opens an editor with some pictures, at one of them. */
  readonly edit?: (pictures: readonly Picture[], index: number) => void;
}

/** Given by the page, around everything that may hold pictures. */
export const PictureOffersContext = createContext<PictureOffers>({});
