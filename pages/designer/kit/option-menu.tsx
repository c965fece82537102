import clsx from "clsx";
import { type ReactElement, useState } from "react";
import type { Option } from "#/pages/kit/fields/option";
import { OptionText } from "#/pages/kit/fields/option-text";
import { MenuChoice, MenuGroup, MenuGroupLabel, MenuTrigger, Submenu } from "#/pages/kit/menu";
import { SearchMenu, SearchMenuContent } from "#/pages/kit/search-menu";
import look from "./designer-theme.module.css";
import { type OptionEntry, searchOptions } from "./option-group";
import styles from "./option-menu.module.css";
import { useDesignerTexts } from "./use-designer-texts";

export interface OptionMenuProps<Value extends string> {
  readonly options: readonly OptionEntry<Value>[];
  readonly chosen: readonly Value[];
  readonly onChoose: (value: Value) => void;
  /** Stays open for another choice. */
  readonly multiple?: boolean;
  readonly disabled?: boolean;
  /** Stands at the foot of the menu. */
  readonly labelInMenu?: string;
  readonly defaultOpen?: boolean;
  readonly onClose?: () => void;
  /** The button that opens it. */
  readonly children: ReactElement;
}

/** Options to choose from. Groups open beside the menu; a search puts all that fits into one list. */
export function OptionMenu<Value extends string>(props: OptionMenuProps<Value>) {
  const { options, chosen, onChoose, multiple = false, disabled, labelInMenu, onClose } = props;
  const words = useDesignerTexts();
  const [query, setQuery] = useState("");
  const drawOption = (option: Option<Value>) => (
    <MenuChoice
      key={option.value}
      checked={chosen.includes(option.value)}
      closeOnClick={!multiple}
      disabled={option.disabled}
      label={option.label}
      onCheckedChange={() => onChoose(option.value)}
    >
      <OptionText option={option} />
    </MenuChoice>
  );
  const draw = (entry: OptionEntry<Value>) => {
    if (!("options" in entry)) return drawOption(entry);
    const heading = (
      <>
        {entry.icon && <i className={entry.icon} aria-hidden />}
        {entry.label}
      </>
    );
    const items = entry.options.map(drawOption);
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
    <SearchMenu
      query={query}
      onQuery={setQuery}
      disabled={disabled}
      defaultOpen={props.defaultOpen}
      onOpenChange={(isOpen) => isOpen || onClose?.()}
    >
      <MenuTrigger render={props.children} />
      <SearchMenuContent
        className={clsx(look.designer, styles.menu)}
        empty={words("components.noMatching")}
        foot={labelInMenu && <div className={styles.foot}>{labelInMenu}</div>}
        // Keys that the menu takes are no shortcuts of the canvas. Escape closes the menu from further out.
        onKeyDown={(event) => event.key !== "Escape" && event.stopPropagation()}
      >
        {searchOptions(options, query).map(draw)}
      </SearchMenuContent>
    </SearchMenu>
  );
}
