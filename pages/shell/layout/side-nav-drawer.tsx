import { Dialog } from "@base-ui/react/dialog";
import type { ReactNode } from "react";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import styles from "./side-nav-drawer.module.css";
import type { SideNav } from "./use-side-nav";

interface SideNavDrawerProps {
  readonly sideNav: SideNav;
  readonly children: ReactNode;
}

/** The side navigation over the page of a narrow window. */
export function SideNavDrawer({ sideNav, children }: SideNavDrawerProps) {
  const t = useTranslate();
  return (
    <Dialog.Root open={sideNav.isOpen} onOpenChange={(isOpen) => isOpen || sideNav.closeDrawer()}>
      <Dialog.Portal>
        <Dialog.Backdrop className={styles.backdrop} />
        <Dialog.Popup className={styles.drawer} aria-label={t("chat.sider.chat-tasks")}>
          {children}
          <Dialog.Close
            render={<IconButton className={styles.close} icon="i-hugeicons:cancel-01" label={t("close")} />}
          />
        </Dialog.Popup>
      </Dialog.Portal>
    </Dialog.Root>
  );
}
