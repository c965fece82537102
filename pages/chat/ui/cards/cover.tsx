import type { ReactNode } from "react";
import { PictureImage } from "#/pages/preview/pictures/picture-image";
import { usePictureLoading } from "#/pages/preview/pictures/picture-loading";

interface CoverProps {
  readonly url: string | undefined;
  readonly alt?: string;
  readonly className?: string | undefined;
  /** Stands in for a picture that isn't there or can't be had. */
  readonly children: ReactNode;
}

/** The picture by which one knows something in a list. It loads when one is about to see it. */
export function Cover({ url = "", alt, className, children }: CoverProps) {
  const loading = usePictureLoading(url);
  if (!url || loading.status === "error") return children;
  return <PictureImage picture={loading} className={className} alt={alt} loading="lazy" decoding="async" />;
}
