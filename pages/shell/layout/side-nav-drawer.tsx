/*
 * Shows the same navigation in a labelled drawer whose open state belongs to the caller, so a
 * request to close goes back through `closeDrawer` instead of changing anything here.
 */
import type { ReactNode } from "react";
import { Drawer } from "#/pages/kit/drawer";
import { useTranslate } from "#/pages/kit/use-translate";
import type { SideNav } from "./use-side-nav";

interface SideNavDrawerProps {
  readonly sideNav: SideNav;
  readonly children: ReactNode;
}

/** The side navigation over the page of a narrow window. */
export function SideNavDrawer({ sideNav, children }: SideNavDrawerProps) {
  const t = useTranslate();
  return (
    <Drawer label={t("chat.sider.chat-tasks")} open={sideNav.isOpen} onClose={() => sideNav.closeDrawer()}>
      {children}
    </Drawer>
  );
}
