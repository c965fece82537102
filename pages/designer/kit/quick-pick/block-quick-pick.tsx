/*
 * Shows what can be added to a flow as one searchable menu and hands the picked item to the
 * caller. The query goes two ways: searchQuickPick filters the given items at once, while
 * useQuickPickSearch asks elsewhere and answers later. Both results become sections of a single
 * list, which firstChoices cuts before it is drawn. An item with handles opens a submenu, and
 * picking there passes on the handle's name too.
 */
import clsx from "clsx";
import { useState } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { failureText } from "#/pages/client/failure-text";
import type { QuickPickHandle, QuickPickItem } from "#/pages/designer/core/add-node/quick-pick-item";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { factsOf, widgetKindOf } from "#/pages/flow/model/widget-kind";
import { MenuGroup, MenuGroupLabel, MenuItem, Submenu } from "#/pages/kit/menu";
import type { Placement } from "#/pages/kit/popup-content";
import { SearchMenu, SearchMenuContent } from "#/pages/kit/search-menu";
import { useTranslate } from "#/pages/kit/use-translate";
import { firstChoices, mostChoices } from "../first-choices";
import { useDesignerTexts } from "../use-designer-texts";
import { QuickPickLabel } from "./quick-pick-label";
import { orderFound, searchQuickPick } from "./quick-pick-search";
import { type QuickPickSearch, useQuickPickSearch } from "./use-quick-pick-search";
import look from "../designer-theme.module.css";
import menus from "../option-menu.module.css";
import styles from "./block-quick-pick.module.css";

interface BlockQuickPickProps extends Pick<Placement, "anchor"> {
  readonly items: readonly QuickPickItem[];
  /** Searches for more elsewhere. */
  readonly onSearch?: QuickPickSearch;
  /** Gets the handle too by which the new node is to be connected, where there is a choice. */
  readonly onPick: (item: QuickPickItem, handle?: string) => void;
  /**
   * Called when the menu wants to close. The menu is open for as long as it is mounted, so the
   * caller has to take it away here.
   */
  readonly onClose: () => void;
  readonly hideDescription?: boolean;
}

/** A menu of all that can be added to a flow, to search by keyboard or to look through. */
export function BlockQuickPick(props: BlockQuickPickProps) {
  const { items, onSearch, onPick, onClose, anchor, hideDescription = false } = props;
  const t = useTranslate();
  const words = useDesignerTexts();
  const [query, setQuery] = useState("");
  const { found, failure, isLoading } = useQuickPickSearch(query, onSearch);
  // A failed search explains itself in place of the words for no match. It takes the place of an
  // empty list only, so items that fit stay usable when the search elsewhere fails.
  const nothing = failure === undefined ? words("components.noMatching") : failureText(failure, t);
  // Own items come first, so what arrives later is added below them and doesn't push them down.
  const sections = [...searchQuickPick(query, items), ...orderFound(query, found)];
  // The limit counts over both sources together, and shown keeps the order of sections, which is
  // why the index below finds the items of a section.
  const { shown, others } = firstChoices(sections.map((section) => section.items));

  // Packages may bring blocks of one name.
  function drawItem(item: QuickPickItem, index: number) {
    // The index tells two items of the same label apart, for example "0 Ask" and "1 Ask". It
    // counts within one section, which is enough for keys among siblings.
    const key = `${index} ${item.label}`;
    const label = <QuickPickLabel item={item} hideDescription={hideDescription} />;
    // A missing list and an empty one both mean that there is nothing to choose, so a click picks
    // the item itself. Even a single handle opens a submenu.
    if (!item.handles?.length) {
      return (
        <MenuItem key={key} onClick={() => onPick(item)}>
          {label}
        </MenuItem>
      );
    }
    return (
      <Submenu key={key} label={label} className={look.designer}>
        {item.handles.slice(0, mostChoices).map((handle) => (
          <MenuItem key={handle.name} onClick={() => onPick(item, handle.name)}>
            <HandleLabel handle={handle} />
          </MenuItem>
        ))}
      </Submenu>
    );
  }

  // While a search runs, the text for an empty list is blank, since it isn't known yet whether
  // anything fits. The foot shows the spinner meanwhile.
  return (
    <SearchMenu open onOpenChange={(isOpen) => isOpen || onClose()} query={query} onQuery={setQuery}>
      <SearchMenuContent
        label={words("contextMenu.addNode")}
        anchor={anchor}
        sideOffset={0}
        className={clsx(look.designer, designerClasses.quickPickPanel, styles.menu)}
        empty={isLoading ? "" : nothing}
        foot={
          <>
            {others > 0 && <div className={menus.foot}>{words("components.more", { count: others })}</div>}
            {isLoading && <i className={clsx("i-codicon:loading is-spinning", styles.loading)} aria-hidden />}
          </>
        }
      >
        {sections.map(
          ({ heading }, index) =>
            shown[index]!.length > 0 && (
              <MenuGroup key={`${index} ${heading?.label}`}>
                {heading && <MenuGroupLabel>{shownLine(heading.label)}</MenuGroupLabel>}
                {shown[index]!.map(drawItem)}
              </MenuGroup>
            ),
        )}
      </SearchMenuContent>
    </SearchMenu>
  );
}

/**
 * One handle in the submenu, with the icon of the widget kind that its JSON schema leads to.
 */
function HandleLabel({ handle }: { readonly handle: QuickPickHandle }) {
  return (
    <>
      <i className={factsOf(widgetKindOf(handle.json_schema)).icon} aria-hidden />
      {shownLine(handle.name)}
      {handle.description && <small className={styles.description}>{shownLine(handle.description)}</small>}
    </>
  );
}
