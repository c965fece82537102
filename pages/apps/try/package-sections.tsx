/*
 * Draws sections of packages as the rows of a single long list. The open sections decide which
 * lists are opened, and two derived cells then gather what those lists hold: the rows, and one
 * state for loading and failure. Reloading and loading more go back to the same open lists. It all
 * hangs on the identity of the sections array, so callers must memoize it.
 */
import { useLayoutEffect, useMemo } from "react";
import { derive } from "#/base/cell";
import type { PackageList } from "#/pages/flow/workspace/registry/package-list";
import { EmptyState } from "#/pages/kit/empty-state";
import { LongList } from "#/pages/kit/long-list/long-list";
import { Skeleton } from "#/pages/kit/skeleton";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { joinedState } from "./joined-state";
import { PackageEntry } from "./package-entry";
import { type PackageSection, sectionRows, type SectionRow } from "./section-rows";
import styles from "./package-sections.module.css";

interface PackageSectionsProps {
  readonly label: string;
  readonly sections: readonly PackageSection[];
  /** Folds a section that has a title, or opens it. */
  readonly onToggle?: (key: string) => void;
}

/** Lists of packages below each other, which scroll as one. */
export function PackageSections({ label, sections, onToggle }: PackageSectionsProps) {
  const t = useTranslate();
  const lists = useOpenLists(sections);
  // The lists' cells are read inside derive, so the rows change when a list grows although the
  // sections stay the same. The memo keeps one derived cell for as long as they do, instead of a
  // new one for each render.
  const rows = useValue(useMemo(() => derive(() => sectionRows(sections)), [sections]));
  const state = useValue(
    useMemo(() => derive(() => joinedState(lists.map(({ packages }) => packages.$.state$.value))), [lists]),
  );
  // Stays the same function only while onToggle does, so a caller should pass a stable one.
  const drawRow = useMemo(() => (row: SectionRow) => <Row row={row} onToggle={onToggle} />, [onToggle]);
  return (
    <LongList
      className={styles.list}
      aria-label={label}
      rows={rows}
      drawRow={drawRow}
      heightGuess={72}
      source={{
        state,
        failedTitle: t("packageStore.errorLoadingPackages"),
        reloadLabel: t("refresh"),
        // Folded sections are left out, and every open list is asked again, even if just one of
        // them has failed.
        reload: () => lists.forEach(({ packages }) => void packages.reload()),
        loadMore: () => lists.forEach(({ packages }) => void packages.loadMore()),
      }}
      empty={<EmptyState icon="i-hugeicons:package" title={t("packageStore.noPackagesFound")} />}
    />
  );
}

/** Only lists that are shown are kept up to date. */
function useOpenLists(sections: readonly PackageSection[]): readonly PackageList[] {
  const lists = useMemo(() => sections.filter(({ isOpen }) => isOpen).map(({ list }) => list), [sections]);
  // Before anybody sees an empty list that only hasn't been asked for.
  useLayoutEffect(() => {
    // Each open() returns the function that ends it. When the lists change, React runs the cleanup
    // first: folding one of two sections ends both and then opens the remaining one again.
    const ends = lists.map((list) => list.open());
    return () => ends.forEach((end) => end());
  }, [lists]);
  return lists;
}

interface RowProps {
  readonly row: SectionRow;
  readonly onToggle: PackageSectionsProps["onToggle"];
}

function Row({ row, onToggle }: RowProps) {
  const t = useTranslate();
  // There is no default, so a new kind of row needs a case here or it draws nothing.
  switch (row.kind) {
    // The key of a title row is that of its section, such as "self", which is what onToggle
    // expects. Other rows have longer keys, such as "self none".
    case "title":
      return (
        <button
          type="button"
          className={styles.title}
          aria-expanded={row.isOpen}
          onClick={() => onToggle?.(row.key)}
        >
          <i
            className={row.isOpen ? "i-hugeicons:arrow-down-01" : "i-hugeicons:arrow-right-01"}
            aria-hidden
          />
          {row.title}
        </button>
      );
    // Also stands for a list that is ready and has more to load, when none of its packages so far
    // can run on the cloud.
    case "loading":
      return <Skeleton lines={2} />;
    case "none":
      return <p className={styles.none}>{t("packageStore.noPackagesFound")}</p>;
    case "package":
      return <PackageEntry found={row.found} />;
  }
}
