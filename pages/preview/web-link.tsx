import type { ReactNode } from "react";
import { isWebAddress } from "#/base/web-address";

interface WebLinkProps {
  readonly url: string | null;
  readonly children: ReactNode;
}

/** A link to the web, opened outside the application. With any other address only its text remains. */
export function WebLink({ url, children }: WebLinkProps) {
  if (!isWebAddress(url)) return children;
  return (
    <a href={url} title={url} target="_blank" rel="noopener noreferrer">
      {children}
    </a>
  );
}
