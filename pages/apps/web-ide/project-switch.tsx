import { type ReactNode, useState } from "react";
import { useLocation } from "react-router";
import { Button } from "#/pages/kit/button";
import { Popover, PopoverContent, PopoverTrigger } from "#/pages/kit/popover";
import { useTranslate } from "#/pages/kit/use-translate";
import styles from "./project-switch.module.css";

interface ProjectSwitchProps {
  /** Of the project that is open. */
  readonly name: string;
  /** All projects. */
  readonly children: ReactNode;
}

/** Holds the list of projects where there is no room for it beside the canvas, and closes when one has been chosen. */
export function ProjectSwitch({ name, children }: ProjectSwitchProps) {
  const { key: visit } = useLocation();
  const [openedOn, setOpenedOn] = useState<string>();
  const t = useTranslate();
  return (
    <Popover open={openedOn === visit} onOpenChange={(isOpen) => setOpenedOn(isOpen ? visit : undefined)}>
      <PopoverTrigger render={<Button small variant="quiet" className={styles.opener} />}>
        <span>{name}</span>
        <i className="i-hugeicons:arrow-down-01" aria-hidden />
      </PopoverTrigger>
      <PopoverContent label={t("webIde.title")} align="start" className={styles.list}>
        {children}
      </PopoverContent>
    </Popover>
  );
}
