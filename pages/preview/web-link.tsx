import type { ReactNode } from "react";

interface WebLinkProps {
  readonly url: string | null;
  readonly children: ReactNode;
}

/** A link to the web, opened outside the application. With any other address only its text remains. */
export function WebLink({ url, children }: WebLinkProps) {
  if (!url || !isWebUrl(url)) return children;
  return (
    <a href={url} title={url} target="_blank" rel="noopener noreferrer">
      {children}
    </a>
  );
}

export function isWebUrl(text: string): boolean {
  return URL.canParse(text) && /^https?:$/.test(new URL(text).protocol);
}
