import { useState } from "react";
import { isDesktopApp } from "#/pages/client/desktop";
import { Badge } from "#/pages/kit/badge";
import cat from "#/pages/kit/cat.svg";
import logo from "#/pages/kit/logo.svg";
import styles from "./side-nav.module.css";

const developerKey = "K_IA_E";

/** Developers mark the window that they work in by a double click with the meta, alt and shift keys held. */
export function SideNavLogo() {
  const [isMarked, setIsMarked] = useState(() => !!sessionStorage.getItem(developerKey));
  return (
    <div
      className={styles.logo}
      onDoubleClick={({ metaKey, altKey, shiftKey }) => {
        if (!metaKey || !altKey || !shiftKey) return;
        sessionStorage.setItem(developerKey, "true");
        setIsMarked(true);
      }}
    >
      <img src={isDesktopApp ? logo : cat} alt="ZAVIK AI" draggable={false} />
      {isMarked && <Badge variant="warning">DEV</Badge>}
    </div>
  );
}
