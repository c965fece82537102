/*
 * Wraps a page's content in the bar that the layout of its record asks for, with the title
 * translated first. Pages with the layout "own" or "alone" get their content back bare, so
 * whatever bar they want they have to bring themselves.
 */
import type { ReactNode } from "react";
import type { PageRecord } from "#/pages/kit/page-record";
import { ChatAreaPage, DesktopAppTopBar } from "#/pages/kit/top-bar";
import { useTranslate } from "#/pages/kit/use-translate";

interface PageFrameProps {
  readonly page: PageRecord;
  readonly children: ReactNode;
}

/** A page under the bar that it asks for. */
export function PageFrame({ page, children }: PageFrameProps) {
  const t = useTranslate();
  const title = t(page.title);
  switch (page.layout) {
    case "chat":
      return <ChatAreaPage title={title}>{children}</ChatAreaPage>;
    case "application":
    case "window":
      return (
        <DesktopAppTopBar title={title} immersive={page.layout === "window"}>
          {children}
        </DesktopAppTopBar>
      );
    case "own":
    case "alone":
      return children;
  }
}
