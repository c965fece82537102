/*
 * Draws a menu that opens from a button of the caller's own and reports a choice by its value.
 * OptionMenu holds the anchor, and OpenMenu is mounted only while there is one. There the query
 * narrows the entries through searchOptions, firstChoices limits how many are drawn, and the foot
 * counts the rest. What is chosen belongs to the caller: a click only calls onChoose, and the
 * marks change when new props arrive.
 */
import clsx from "clsx";
import { type ReactNode, useState } from "react";
import { OptionText } from "#/pages/kit/fields/option-text";
import { DesignerIcon } from "#/pages/kit/icons/designer-icon";
import { MenuChoice, MenuGroup, MenuGroupLabel, Submenu } from "#/pages/kit/menu";
import { SearchMenu, SearchMenuContent } from "#/pages/kit/search-menu";
import { firstChoices } from "./first-choices";
import { type MenuOption, type OptionEntry, searchOptions } from "./option-group";
import { useDesignerTexts } from "./use-designer-texts";
import { type MenuOpener, useMenuOpener } from "./use-menu-opener";
import look from "./designer-theme.module.css";
import styles from "./option-menu.module.css";

export interface OptionMenuProps<Value extends string> {
  readonly options: readonly OptionEntry<Value>[];
  readonly chosen: readonly Value[];
  readonly onChoose: (value: Value) => void;
  /** Stays open for another choice. */
  readonly multiple?: boolean;
  /** Stands at the foot of the menu. */
  readonly labelInMenu?: string;
  /** Draws the button that opens it. */
  readonly children: (opener: MenuOpener) => ReactNode;
}

/** Options to choose from. Groups open beside the menu; a search puts all that fits into one list. */
export function OptionMenu<Value extends string>({ children, ...menu }: OptionMenuProps<Value>) {
  const { anchor, opener, onOpenChange } = useMenuOpener();
  return (
    <>
      {children(opener)}
      {anchor && <OpenMenu {...menu} anchor={anchor} onOpenChange={onOpenChange} />}
    </>
  );
}

interface OpenMenuProps<Value extends string> extends Omit<OptionMenuProps<Value>, "children"> {
  readonly anchor: HTMLElement;
  readonly onOpenChange: ReturnType<typeof useMenuOpener>["onOpenChange"];
}

/** Lives as long as the menu is open, so that each search begins anew. */
function OpenMenu<Value extends string>(props: OpenMenuProps<Value>) {
  const { options, chosen, onChoose, multiple = false, labelInMenu, anchor, onOpenChange } = props;
  const words = useDesignerTexts();
  const [query, setQuery] = useState("");
  // A set, since each option is looked up both when the list is cut and when it is drawn.
  const held = new Set(chosen);
  // The icons are taken out of the option, so that OptionText gets only the rest and doesn't
  // receive them as well. The new state of the check is ignored: choosing a held option reports
  // its value again, and the caller decides what that means.
  const drawOption = ({ icon, ownIcon, ...option }: MenuOption<Value>) => (
    <MenuChoice
      key={option.value}
      checked={held.has(option.value)}
      closeOnClick={!multiple}
      disabled={option.disabled}
      label={option.label}
      onCheckedChange={() => onChoose(option.value)}
    >
      <DesignerIcon src={ownIcon} fallback={icon && <i className={icon} aria-hidden />} />
      <OptionText option={option} />
    </MenuChoice>
  );
  const fitting = searchOptions(options, query);
  // Each entry becomes one list, a plain option a list of one, so that shown[index] belongs to
  // fitting[index]. Held options are passed as a condition because they have to be drawn even when
  // they lie behind the limit.
  const { shown, others } = firstChoices(
    fitting.map((entry) => ("options" in entry ? entry.options : [entry])),
    ({ value }) => held.has(value),
  );
  const draw = (entry: OptionEntry<Value>, index: number) => {
    // An entry of which the limit left nothing is skipped, or a group would stand there as a bare
    // heading.
    if (shown[index]!.length === 0) return null;
    if (!("options" in entry)) return drawOption(entry);
    const heading = (
      <>
        <DesignerIcon src={entry.ownIcon} fallback={entry.icon && <i className={entry.icon} aria-hidden />} />
        {entry.label}
      </>
    );
    const items = shown[index]!.map(drawOption);
    // A query of nothing but spaces counts as none, so the groups stay submenus. With real words
    // their options stand directly in the list, where a hit is seen without opening anything.
    if (!query.trim()) {
      return (
        <Submenu key={entry.label} label={heading} className={look.designer}>
          {items}
        </Submenu>
      );
    }
    return (
      <MenuGroup key={entry.label}>
        <MenuGroupLabel>{heading}</MenuGroupLabel>
        {items}
      </MenuGroup>
    );
  };
  return (
    <SearchMenu open query={query} onQuery={setQuery} onOpenChange={onOpenChange}>
      <SearchMenuContent
        label={anchor.ariaLabel ?? anchor.innerText}
        anchor={anchor}
        finalFocus={() => anchor}
        className={clsx(look.designer, styles.menu)}
        empty={words("components.noMatching")}
        foot={
          <>
            {others > 0 && <div className={styles.foot}>{words("components.more", { count: others })}</div>}
            {labelInMenu && <div className={styles.foot}>{labelInMenu}</div>}
          </>
        }
        // Keys that the menu takes are no shortcuts of the canvas. Escape closes the menu from further out.
        onKeyDown={(event) => event.key !== "Escape" && event.stopPropagation()}
      >
        {fitting.map(draw)}
      </SearchMenuContent>
    </SearchMenu>
  );
}
