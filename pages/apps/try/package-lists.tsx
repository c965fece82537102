/*
 * Draws two tabs of package lists that share one search field. The chosen tab and the search text
 * live in the store, while the open sections are kept in a persisted cell of this module. The text
 * also decides the shape of the first tab: two sections that fold while it is empty, one list of
 * matches otherwise. Both tabs hand their sections to the same component, which opens the lists
 * and draws the rows.
 */
import { useMemo } from "react";
import { tryParseJson } from "#/base/json";
import { persistedCell } from "#/base/persisted-cell";
import { listOf } from "#/base/read-fields";
import { TextInput } from "#/pages/kit/fields/text-input";
import { Tabs } from "#/pages/kit/tabs";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { PackageSections } from "./package-sections";
import type { TryStore } from "./try-store";
import styles from "./package-sections.module.css";

const openSections$ = persistedCell<readonly unknown[]>({
  key: "kesh-try-favorite-lists-active-keys",
  // With nothing stored both sections are open. A stored empty array is text and not null, so a
  // user who folded both finds them folded again.
  read: (text) => (text === null ? ["starred", "self"] : listOf(tryParseJson(text))),
  write: JSON.stringify,
});

function toggleSection(key: string): void {
  const open = openSections$.peek();
  // Sets a new array and leaves the old one as it was: with starred and self open, toggling self
  // gives starred alone, and toggling it again puts self at the end.
  openSections$.set(open.includes(key) ? open.filter((each) => each !== key) : [...open, key]);
}

/** The user's own packages and those of everybody, to look for one. */
export function PackageLists({ store }: { readonly store: TryStore }) {
  const t = useTranslate();
  const tab = useValue(store.tab$);
  const text = useValue(store.searchText$);
  return (
    <Tabs
      className={styles.tabs}
      label={t("try.title")}
      value={tab}
      tabs={[
        { value: "starred", label: t("try.my") },
        { value: "explore", label: t("try.explore") },
      ]}
      onChange={(next) => store.tab$.set(next)}
    >
      <TextInput
        type="search"
        className={styles.search}
        value={text}
        placeholder={t("search")}
        aria-label={t("search")}
        onChange={(next) => store.searchText$.set(next)}
      />
      {tab === "explore" ? <Community store={store} /> : <Mine store={store} isSearching={text !== ""} />}
    </Tabs>
  );
}

function Community({ store }: { readonly store: TryStore }) {
  const t = useTranslate();
  // The array has to stay the same between renders, because the effect that opens the lists runs
  // again for each new one. The section has no title and so no button to unfold it, hence isOpen
  // is fixed.
  const sections = useMemo(() => [{ key: "explore", isOpen: true, list: store.explore }], [store]);
  return <PackageSections label={t("try.explore")} sections={sections} />;
}

function Mine({ store, isSearching }: { readonly store: TryStore; readonly isSearching: boolean }) {
  const t = useTranslate();
  const open = useValue(openSections$);
  // Only whether there is a text matters here. Typing on from "te" to "tea" leaves the sections as
  // they are, and the favorite list follows the text through the cell that the store gave it.
  const sections = useMemo(
    () =>
      isSearching
        ? [{ key: "favorite", isOpen: true, list: store.favorite }]
        : [
            {
              key: "starred",
              title: t("try.starred"),
              isOpen: open.includes("starred"),
              list: store.starred,
            },
            { key: "self", title: t("try.self"), isOpen: open.includes("self"), list: store.self },
          ],
    [store, isSearching, open, t],
  );
  return <PackageSections label={t("try.my")} sections={sections} onToggle={toggleSection} />;
}
