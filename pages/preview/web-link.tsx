import type { ReactNode } from "react";
import { shownAddress } from "#/base/foreign-text/shown-address";
import { isMailAddress } from "#/base/mail-address";
import { isWebAddress } from "#/base/web-address";

interface WebLinkProps {
  readonly url: string | null;
  readonly children: ReactNode;
}

/** A link to the web or to a letter, opened outside the application. With any other address only its text remains. */
export function WebLink({ url, children }: WebLinkProps) {
  if (isMailAddress(url)) {
    return (
      <a href={url} title={url.replace(/^mailto:|\?.*/gi, "")}>
        {children}
      </a>
    );
  }
  if (!isWebAddress(url)) return children;
  return (
    <a href={url} title={shownAddress(url)} target="_blank" rel="noopener noreferrer">
      {children}
    </a>
  );
}
