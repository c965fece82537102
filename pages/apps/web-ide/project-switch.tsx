import { type ReactNode, useLayoutEffect, useRef, useState } from "react";
import { useLocation } from "react-router";
import { shownLine } from "#/base/foreign-text/shown-line";
import { Button } from "#/pages/kit/button";
import { isKeyboardFree } from "#/pages/kit/keyboard-holder";
import { Popover, PopoverContent, PopoverTrigger } from "#/pages/kit/popover";
import { useTranslate } from "#/pages/kit/use-translate";
import styles from "./project-switch.module.css";

interface ProjectSwitchProps {
  /** Of the project that is open. */
  readonly name: string;
  /** All projects. */
  readonly children: ReactNode;
}

/** Each project comes with a switch of its own, and so does its opening. The next one goes on with the keyboard. */
let hadKeyboard = false;

/** Holds the list of projects where there is no room for it beside the canvas, and closes when one has been chosen. */
export function ProjectSwitch({ name, children }: ProjectSwitchProps) {
  const { key: visit } = useLocation();
  const [openedOn, setOpenedOn] = useState<string>();
  const t = useTranslate();
  const opener = useRef<HTMLButtonElement>(null);
  useLayoutEffect(() => {
    const button = opener.current!;
    if (hadKeyboard && isKeyboardFree()) button.focus({ preventScroll: true });
    hadKeyboard = false;
    return () => {
      hadKeyboard = document.activeElement === button || button.ariaExpanded === "true";
    };
  }, []);
  return (
    <Popover open={openedOn === visit} onOpenChange={(isOpen) => setOpenedOn(isOpen ? visit : undefined)}>
      <PopoverTrigger render={<Button ref={opener} small variant="quiet" className={styles.opener} />}>
        <span>{shownLine(name)}</span>
        <i className="i-hugeicons:arrow-down-01" aria-hidden />
      </PopoverTrigger>
      <PopoverContent label={t("webIde.title")} align="start" className={styles.list}>
        {children}
      </PopoverContent>
    </Popover>
  );
}
