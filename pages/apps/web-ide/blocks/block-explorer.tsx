/*
 * Shows the subflow blocks of the open project as a list of rows, narrowed by a search text, with
 * a button that opens the dialog for a new block. A derived cell reads the project's blocks and
 * their order, so the list follows changes that rows make through the project, without a callback
 * to this component. The rows get the whole open project and change it themselves; here only the
 * search and the dialog have state.
 */
import { type KeyboardEvent, useMemo, useRef, useState } from "react";
import { derive } from "#/base/cell";
import { TextInput } from "#/pages/kit/fields/text-input";
import { IconButton } from "#/pages/kit/icon-button";
import { InSteps } from "#/pages/kit/in-steps";
import { isComposing } from "#/pages/kit/is-composing";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { OpenIde } from "../open-ide";
import { BlockDialog } from "./block-dialog";
import { BlockRow } from "./block-row";
import { findBlocks, listedBlocks } from "./listed-blocks";
import sectionStyles from "../side-section.module.css";
import styles from "./block-explorer.module.css";

/** The subflow blocks of a project. Each can be opened, changed, and dragged onto a canvas. */
export function BlockExplorer({ open }: { readonly open: OpenIde }) {
  const t = useTranslate();
  const { project, ide } = open;
  const [isNaming, setIsNaming] = useState(false);
  // Undefined means that the search field is closed, while an empty text means that it is open and
  // still lists every block.
  const [searched, setSearched] = useState<string>();
  const found$ = useMemo(
    () => derive(() => findBlocks(listedBlocks(project), searched ?? "")),
    [project, searched],
  );
  const blocks = useValue(found$);
  // The row whose manifest path equals this one is drawn as the current one.
  const shown = useValue(ide.focusedResource$);
  const title = t("explorers.sharedBlock.title");
  const searchButton = useRef<HTMLButtonElement>(null);

  // Escape closes the field and drops its text. While characters are being composed, the key
  // belongs to the input method and is left alone. Focus moves to the search button, since the
  // field that had it goes away.
  function leaveSearch(event: KeyboardEvent): void {
    if (event.key !== "Escape" || isComposing(event)) return;
    setSearched(undefined);
    searchButton.current!.focus();
  }

  return (
    <section className={styles.explorer} aria-label={title}>
      <header className={sectionStyles.head}>
        <h2>{title}</h2>
        <IconButton
          ref={searchButton}
          icon="i-hugeicons:search-01"
          label={t("explorers.typeToSearch")}
          aria-pressed={searched !== undefined}
          onClick={() => setSearched(searched === undefined ? "" : undefined)}
        />
        <IconButton icon="i-hugeicons:add-01" label={t("create")} onClick={() => setIsNaming(true)} />
      </header>
      {searched !== undefined && (
        <TextInput
          autoFocus
          className={styles.search}
          type="search"
          value={searched}
          placeholder={t("explorers.typeToSearch")}
          aria-label={t("explorers.typeToSearch")}
          onChange={setSearched}
          onKeyDown={leaveSearch}
        />
      )}
      <ul className={styles.blocks}>
        <InSteps
          items={blocks}
          lines={2.2}
          draw={(block) => (
            <li key={block.wsId}>
              <BlockRow block={block} open={open} current={block.manifestPath === shown} />
            </li>
          )}
        />
      </ul>
      {isNaming && <BlockDialog open={open} onClose={() => setIsNaming(false)} />}
    </section>
  );
}
