/*
 * Draws one package of the picker's list with its blocks folded beneath. A click on a row only
 * writes to the shared `shown$`, by which the rows also mark themselves as current; the buttons
 * call the pick callbacks instead. Which buttons there are depends on the callbacks given: without
 * `onPickBlock` there is neither a toggle nor a list of blocks. A package is handed over just as
 * the list has it, but a block has to be fetched first, which `ChooseBlockButton` does.
 */
import { useState } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import type { BlockInfo } from "#/pages/flow/model/package/shared-block";
import type { PackageListItem } from "#/pages/flow/workspace/package-list-item";
import { registryPackageInfoCache } from "#/pages/flow/workspace/registry/package-info-cache";
import { Button } from "#/pages/kit/button";
import { IconButton } from "#/pages/kit/icon-button";
import { InSteps } from "#/pages/kit/in-steps";
import { ListRow } from "#/pages/kit/list-row";
import { useAction } from "#/pages/kit/use-action";
import { useIsShown } from "#/pages/kit/use-is-shown";
import { useLanguage, useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { PackageAuthor } from "./package-author";
import { PackageIcon } from "./package-icon";
import { usePicking } from "./picked-package";
import { PlatformTags } from "./platform";
import styles from "./package-row.module.css";

interface PackageRowProps {
  readonly found: PackageListItem;
  readonly isOpenAtFirst: boolean;
}

/** A package in a list, with its blocks where these can be picked. */
export function PackageRow({ found, isOpenAtFirst }: PackageRowProps) {
  const t = useTranslate();
  const { shown$, onPickPackage, onPickBlock } = usePicking();
  const shown = useValue(shown$);
  // Undefined until somebody uses the toggle. Until then the row follows `isOpenAtFirst`, even if
  // that changes with the row's place in the list; afterwards the user's choice holds, `false`
  // too, because `??` passes over only null and undefined.
  const [chosenOpen, setOpen] = useState<boolean>();
  const isOpen = chosenOpen ?? isOpenAtFirst;
  const { name, version, displayName, description, icon, blocks } = found;
  // Compares the names and not the versions. The package's own row is current only while no block
  // is chosen; otherwise the mark is on the block's row.
  const isShown = shown?.packageName === name;
  return (
    <div className={styles.package}>
      <ListRow
        className={styles.row}
        icon={<PackageIcon src={icon} className={styles.icon} />}
        current={isShown && !shown.blockName}
        title={nameAndMore(name, displayName, description)}
        onClick={() => shown$.set({ packageName: name, version })}
        actions={
          <>
            {onPickPackage && (
              <Button small className={styles.choose} onClick={() => onPickPackage(found)}>
                {t("choose")}
              </Button>
            )}
            {onPickBlock && (
              <IconButton
                label={t(isOpen ? "collapse" : "expand")}
                icon={isOpen ? "i-hugeicons:arrow-up-01" : "i-hugeicons:arrow-down-01"}
                tooltip={false}
                aria-expanded={isOpen}
                onClick={() => setOpen(!isOpen)}
              />
            )}
          </>
        }
      >
        {displayName || shownLine(name)}
        <small>
          {shownLine(version)} · <PackageAuthor found={found} /> <PlatformTags platforms={found.platform} />
        </small>
      </ListRow>
      {onPickBlock && isOpen && (
        <div className={styles.blocks}>
          {blocks.length === 0 && <em>{t("packageStore.noBlocksInPackage")}</em>}
          <InSteps
            items={blocks}
            draw={(block) => (
              <ListRow
                key={block.name}
                icon={<PackageIcon src={block.icon} kind={block.type} />}
                current={isShown && shown.blockName === block.name}
                title={nameAndMore(block.name, block.title, block.description)}
                className={styles.block}
                onClick={() => shown$.set({ packageName: name, version, blockName: block.name })}
                actions={<ChooseBlockButton found={found} blockName={block.name} onPick={onPickBlock} />}
              >
                {block.title || shownLine(block.name)}
              </ListRow>
            )}
          />
        </div>
      )}
    </div>
  );
}

function nameAndMore(name: string, title: string | undefined, description: string | undefined): string {
  // The name `tea` with the title `Tea Time` and the description `Hot` gives `Tea Time (tea)`, a
  // line break and `Hot`; the name alone gives `tea`. The filter drops a missing or empty
  // description, which would otherwise leave a line break at the end.
  return shownLine([title ? `${title} (${name})` : name, description].filter(Boolean).join("\n"));
}

interface ChooseBlockButtonProps {
  readonly found: PackageListItem;
  readonly blockName: string;
  readonly onPick: (block: BlockInfo) => void;
}

/** Picks a block without reading about it first. */
function ChooseBlockButton({ found: { name, version }, blockName, onPick }: ChooseBlockButtonProps) {
  const t = useTranslate();
  const language = useLanguage();
  const isShown = useIsShown();
  const { isBusy, run } = useAction();

  const choose = () =>
    run(
      async () => {
        // `onPick` takes the block as the registry describes it, so that is asked for now, in the
        // version that the list shows and in the reader's language.
        const info = await registryPackageInfoCache.getPackageInfo(name, version, language);
        const block = info?.blocks.find((each) => each.blockName === blockName);
        // Covers a package without info as well as one that has no block of this name. Thrown
        // inside `run`, it leaves `onPick` uncalled.
        if (!block) throw new Error(t("packageStore.noPackageInfo"));
        // Asked after the wait and not before it, since the button may be gone by the time the
        // answer is there; then nothing is picked.
        if (isShown()) onPick(block);
      },
      { failed: (errorMessage) => t("packageStore.errorLoadingBlock", { blockName, errorMessage }) },
    );

  return (
    <Button small className={styles.choose} busy={isBusy} onClick={() => void choose()}>
      {t("choose")}
    </Button>
  );
}
