import { Tabs as Kit } from "@base-ui/react/tabs";
import clsx from "clsx";
import { type ReactNode, useEffect, useRef } from "react";
import styles from "./tabs.module.css";

interface TabsProps<Value extends string> {
  /** What the tabs part, for screen readers. */
  readonly label: string;
  readonly value: Value;
  readonly tabs: readonly {
    readonly value: Value;
    readonly label: string;
    readonly icon?: ReactNode;
    readonly title?: string | undefined;
    readonly disabled?: boolean;
  }[];
  readonly onChange: (value: Value) => void;
  /** Follows the tabs. */
  readonly extra?: ReactNode;
  readonly className?: string;
  /** The tabs share their content, which hides what isn't to be seen. So it keeps what has been entered. */
  readonly isShared?: boolean;
  /** What the open tab holds. */
  readonly children: ReactNode;
}

/** Parts of one thing, of which one is open. */
export function Tabs<Value extends string>({
  label,
  value,
  tabs,
  onChange,
  extra,
  className,
  isShared = false,
  children,
}: TabsProps<Value>) {
  const list = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const shown = list.current!;
    // It also tells of the size that there is at first.
    const observer = new ResizeObserver(() => showChosen(shown));
    observer.observe(shown);
    return () => observer.disconnect();
  }, [value]);
  return (
    <Kit.Root className={clsx(styles.tabs, className)} value={value} onValueChange={onChange}>
      <header className={styles.head}>
        <Kit.List ref={list} className={styles.list} aria-label={label}>
          {tabs.map((tab) => (
            <Kit.Tab
              key={tab.value}
              value={tab.value}
              title={tab.title}
              disabled={tab.disabled}
              className={styles.tab}
            >
              {tab.icon} {tab.label}
            </Kit.Tab>
          ))}
        </Kit.List>
        {extra}
      </header>
      <Kit.Panel key={isShared ? "" : value} value={value} className={styles.panel}>
        {children}
      </Kit.Panel>
    </Kit.Root>
  );
}

/** So much of the next tab shows that there is one. */
const glimpse = 32;

/** In a narrow place some tabs are out of sight. The chosen one never is, nor a part of it. */
function showChosen(list: HTMLElement): void {
  const tab = list.querySelector("[aria-selected=true]")?.getBoundingClientRect();
  if (!tab) return;
  const { left, right } = list.getBoundingClientRect();
  if (tab.left < left) list.scrollLeft += tab.left - left - glimpse;
  else if (tab.right > right) list.scrollLeft += Math.min(tab.right - right + glimpse, tab.left - left);
}
