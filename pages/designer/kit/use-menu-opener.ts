import { type KeyboardEvent, type MouseEvent, useState } from "react";

/** What the button of a menu needs. */
export interface MenuOpener {
  readonly "aria-haspopup": "menu";
  readonly "aria-expanded": boolean;
  readonly onClick: (event: MouseEvent<HTMLElement>) => void;
  readonly onKeyDown: (event: KeyboardEvent<HTMLElement>) => void;
}

interface ChangeDetails {
  readonly event: Event;
  readonly reason: string;
}

/** Opens a menu that isn't there before: a large flow has thousands, of which one is open at most. */
export function useMenuOpener() {
  const [anchor, setAnchor] = useState<HTMLElement>();
  const opener: MenuOpener = {
    "aria-haspopup": "menu",
    "aria-expanded": anchor !== undefined,
    onClick: ({ currentTarget }) => setAnchor(anchor ? undefined : currentTarget),
    onKeyDown(event) {
      if (event.key !== "ArrowDown" && event.key !== "ArrowUp") return;
      event.preventDefault();
      setAnchor(event.currentTarget);
    },
  };
  function onOpenChange(isOpen: boolean, { event, reason }: ChangeDetails): void {
    // A press on the button is followed by its click, which closes the menu.
    const isOnButton = reason === "outside-press" && anchor?.contains(event.target as Node);
    if (!isOpen && !isOnButton) setAnchor(undefined);
  }
  return { anchor, opener, onOpenChange };
}
