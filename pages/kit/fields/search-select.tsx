/*
 * Shows the chosen option on a button and opens a panel with a search field above the list. The
 * options pass through the kit's filter and are cut at `mostShown`; `OthersNote` reads the outcome
 * to say when a search is needed to see more. The kit deals in whole options here, while the
 * caller gives and gets plain values. `keepHeight` holds the list steady while matches come and
 * go.
 */
import { Combobox } from "@base-ui/react/combobox";
import clsx from "clsx";
import { useState } from "react";
import kitWords from "#/texts/source/tables/kit";
import { tableTranslate } from "#/texts/table-translate";
import { Button } from "../button";
import { HeldKeyGuard } from "../held-key-guard";
import { useLanguage, useTranslate } from "../use-translate";
import { ChosenOption } from "./chosen-option";
import type { Option } from "./option";
import { OptionText } from "./option-text";
import type { SelectProps } from "./select";
import { useField } from "./use-field";
import popups from "../popup.module.css";
import controls from "./control.module.css";
import styles from "./select.module.css";

interface SearchSelectProps<Value extends string> extends SelectProps<Value> {
  /** Says what the options are, where people might take them for something else. */
  readonly heading?: string | undefined;
  /** What else one can do, also where there is nothing to choose. */
  readonly action?: { readonly label: string; readonly onClick: () => void } | undefined;
}

/** More would take a moment to draw. */
const mostShown = 500;

/** One of many things, found by a part of its words. */
export function SearchSelect<Value extends string>(props: SearchSelectProps<Value>) {
  const { value, options, onChange, placeholder, className, action } = props;
  const t = useTranslate();
  const words = tableTranslate(kitWords, useLanguage());
  // Taken out of the field's props because it belongs on the root, where the component's own
  // `disabled` goes before it, even if that is false.
  const { disabled, ...field } = useField();
  const { contains } = Combobox.useFilter();
  // Held here rather than left to the kit, since the button for `action` has to close the panel,
  // too.
  const [isOpen, setOpen] = useState(false);
  // A value that is not among the options gives -1, and reading there gives undefined, so nothing
  // counts as chosen. With 620 options, one at 507 is put in front and the rest keep their order;
  // one at 12 leaves the list as it is.
  const place = options.findIndex((option) => option.value === value);
  const chosen = options[place];
  // It stands first where its own place isn't shown.
  const items = chosen && place >= mostShown ? [chosen, ...options.toSpliced(place, 1)] : options;
  // The filter looks through label and keywords joined by a space, so a query may match either.
  // When the kit reports null, nothing is passed on: the caller gets a value or no call.
  return (
    <Combobox.Root
      items={items}
      limit={mostShown}
      open={isOpen}
      onOpenChange={setOpen}
      value={chosen ?? null}
      autoHighlight
      filter={({ label, keywords = "" }: Option<Value>, query) => contains(`${label} ${keywords}`, query)}
      disabled={props.disabled ?? disabled ?? false}
      onValueChange={(next: Option<Value> | null) => next && onChange(next.value)}
    >
      <Combobox.Trigger
        className={clsx(controls.control, className)}
        aria-label={props["aria-label"]}
        title={chosen?.label}
        {...field}
      >
        <ChosenOption option={chosen} placeholder={placeholder} />
      </Combobox.Trigger>
      <Combobox.Portal>
        <Combobox.Positioner className={popups.layer} sideOffset={4} align="start">
          <Combobox.Popup className={clsx(popups.panel, popups.menu, styles.popup, styles.searching)}>
            {props.heading && <div className={popups.heading}>{props.heading}</div>}
            <Combobox.Input
              className={clsx(controls.control, styles.search)}
              placeholder={t("search")}
              aria-label={t("search")}
            />
            <Combobox.Empty className={styles.empty}>{words("nothingFound")}</Combobox.Empty>
            <Combobox.List ref={(list) => keepHeight(list)} className={styles.list}>
              {(option: Option<Value>) => (
                <Combobox.Item
                  key={option.value}
                  value={option}
                  disabled={option.disabled}
                  className={clsx(popups.item, styles.option)}
                >
                  <OptionText option={option} />
                  <Combobox.ItemIndicator className={styles.mark}>
                    <i className="i-hugeicons:tick-02" aria-hidden />
                  </Combobox.ItemIndicator>
                </Combobox.Item>
              )}
            </Combobox.List>
            {options.length > mostShown && <OthersNote />}
            {action && (
              <Button
                icon="i-hugeicons:add-01"
                onClick={() => {
                  // The button is no item of the list, so choosing it would not close the panel by
                  // itself.
                  setOpen(false);
                  action.onClick();
                }}
              >
                {action.label}
              </Button>
            )}
          </Combobox.Popup>
          <HeldKeyGuard />
        </Combobox.Positioner>
      </Combobox.Portal>
    </Combobox.Root>
  );
}

/** Says how to find what isn't shown. */
function OthersNote() {
  // A component of its own because the hook below reads from the surrounding `Combobox.Root`,
  // which `SearchSelect` draws and so does not stand in itself.
  const words = tableTranslate(kitWords, useLanguage());
  // With 499 matches all are in the list and the note goes; from 500 on it shows.
  const isCut = Combobox.useFilteredItems().length >= mostShown;
  return isCut && <div className={popups.heading}>{words("searchForOthers")}</div>;
}

/** As high for a few matches as for all options, so that the field above stays where it is. Runs again for other options. */
function keepHeight(list: HTMLElement | null): void {
  // React passes null when the list is taken down.
  if (!list) return;
  // The old height has to go first: `scrollHeight` is never less than the height of the element
  // itself, so a list with fewer options would keep the room of the longer one.
  list.style.height = "";
  list.style.height = `${list.scrollHeight}px`;
}
