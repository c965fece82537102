import { PictureImage } from "./picture-image";
import { usePictureLoading } from "./picture-loading";

interface ComingPictureProps {
  readonly url: string;
  /** By which scripts from outside find it. */
  readonly testId?: string | undefined;
}

/** A picture that nobody sees yet. It loads, so that it is there when it is shown. */
export function ComingPicture({ url, testId }: ComingPictureProps) {
  return <PictureImage picture={usePictureLoading(url)} hidden data-testid={testId} />;
}
