/*
 * A dialog with a searchable list of packages and, beside it, the chosen one in full. The list
 * comes from a store kept per user outside the component, so the search text outlives the dialog,
 * while the choice sits in a cell of this one picker. Typing sets `searchText$`, and what the
 * store finds comes back as rows; a click on a row sets `shown$`, which `ShownChoice` follows.
 * Rows and detail get that cell and the pick callbacks through `PickingContext`.
 */
import { useLayoutEffect, useMemo, useState } from "react";
import { cell } from "#/base/cell";
import { storedSize } from "#/base/stored-size";
import type { PackageListItem } from "#/pages/flow/workspace/package-list-item";
import { PackageList } from "#/pages/flow/workspace/registry/package-list";
import { Dialog } from "#/pages/kit/dialog";
import { EmptyState } from "#/pages/kit/empty-state";
import { TextInput } from "#/pages/kit/fields/text-input";
import { LongList } from "#/pages/kit/long-list/long-list";
import { ResizeHandle } from "#/pages/kit/resize-handle";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { storePerUser } from "#/pages/session/web-store";
import { useWebStore } from "#/pages/session/web-store-provider";
import { lastFound } from "./last-found";
import { PackageRow } from "./package-row";
import { type PackageChoice, type PickActions, PickingContext } from "./picked-package";
import { ShownChoice } from "./shown-choice";
import styles from "./package-picker.module.css";

interface PackagePickerProps extends PickActions {
  readonly title: string;
  /** Leaves packages out. */
  readonly accepts?: (found: PackageListItem) => boolean;
  /** What is shown at first. */
  readonly initial?: PackageChoice;
  readonly onClose: () => void;
}

/** What people have looked for, and what was found, is there again when they come back. */
const packageListOf = storePerUser(
  "pickerPackages",
  ({ lang$ }) => new PackageList(lang$, { store: lastFound }),
);

/**
 * Made once for the module, so the width that was dragged is still there when the picker is opened
 * again.
 */
const listWidth$ = storedSize("web-marketplace-panel-width", { initial: 300, smallest: 190, largest: 500 });

/** The packages of the registry, to look for one, read about it and pick it or one of its blocks. */
export function PackagePicker(props: PackagePickerProps) {
  const { title, initial, accepts, onPickPackage, onPickBlock, onClose } = props;
  const store = packageListOf(useWebStore());
  const t = useTranslate();
  const initialName = initial?.packageName;
  // Before anybody sees an empty list that only hasn't been asked for.
  useLayoutEffect(() => {
    // The list shows what is read about.
    if (initialName !== undefined) store.searchText$.set(initialName);
    // By now the search text is set, so the list opens with it. What `open` returns serves as the
    // effect's cleanup, run when the picker goes away and before the effect runs again.
    return store.open();
  }, [store, initialName]);
  const width = useValue(listWidth$);
  const text = useValue(store.searchText$);
  const state = useValue(store.packages.$.state$);
  const found = useValue(store.packages.items.$);
  // Made in the first render only. A later `initial` with another name changes the search text
  // through the effect above, but not what is shown.
  const [shown$] = useState(() => cell(initial));
  // The component renders with every typed letter; without the memo each of these renders would
  // make a new context value and draw all its readers again. This holds only as long as the caller
  // passes the same callbacks.
  const picking = useMemo(
    () => ({ shown$, onPickPackage, onPickBlock }),
    [shown$, onPickPackage, onPickBlock],
  );
  const rows = useMemo(() => {
    const fitting = [...found.values()].filter((each) => accepts?.(each) ?? true);
    // The index counts what is left after `accepts`: if 5 of 30 packages are left out, the first
    // ten of the other 25 start open.
    return fitting.map((each, index) => ({ key: each.name, found: each, isOpenAtFirst: index < 10 }));
  }, [found, accepts]);
  return (
    <Dialog title={title} width="clamp(560px, 80vw, 1200px)" onClose={onClose}>
      <PickingContext value={picking}>
        <div className={styles.picker}>
          <div className={styles.list} style={{ width }}>
            <TextInput
              type="search"
              value={text}
              placeholder={t("packageStore.search")}
              aria-label={t("packageStore.search")}
              // What was written before is there to be replaced, but not what one goes on with after looking elsewhere.
              onFocus={({ currentTarget, relatedTarget }) => relatedTarget && currentTarget.select()}
              onChange={(next) => store.searchText$.set(next)}
            />
            <LongList
              rows={rows}
              drawRow={drawRow}
              heightGuess={50}
              aria-label={title}
              source={{
                state,
                failedTitle: t("packageStore.errorLoadingPackages"),
                reloadLabel: t("refresh"),
                reload: () => store.packages.reload(),
                loadMore: () => store.packages.loadMore(),
              }}
              empty={<EmptyState icon="i-hugeicons:package" title={t("packageStore.noPackagesFound")} />}
            />
          </div>
          <ResizeHandle label={title} offset={width} onChange={(next) => listWidth$.set(next)} />
          <ShownChoice found={found} />
        </div>
      </PickingContext>
    </Dialog>
  );
}

interface PickerRow {
  readonly key: string;
  readonly found: PackageListItem;
  readonly isOpenAtFirst: boolean;
}

/**
 * Stands outside the component because it needs nothing from it, so `LongList` gets the same
 * function at each render.
 */
const drawRow = ({ found, isOpenAtFirst }: PickerRow) => (
  <PackageRow found={found} isOpenAtFirst={isOpenAtFirst} />
);
