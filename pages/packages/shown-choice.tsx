/*
 * Follows `shown$` and draws a hint while nothing is chosen, a package if only that is named, and
 * otherwise the block. The button that picks is there only if its callback was given and there is
 * something to hand over: for a package its item from the list, for a block its entry in the
 * fetched info.
 */
import type { PackageListItem } from "#/pages/flow/workspace/package-list-item";
import { Button } from "#/pages/kit/button";
import { EmptyState } from "#/pages/kit/empty-state";
import { Skeleton } from "#/pages/kit/skeleton";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { BlockDetail } from "./block-detail";
import { NoPackageInfo } from "./no-package-info";
import { PackageDetail } from "./package-detail";
import { type PackageChoice, usePicking } from "./picked-package";
import { usePackageInfo } from "./use-package-info";
import styles from "./package-picker.module.css";

interface ShownChoiceProps {
  /** The packages of the list, by name. */
  readonly found: ReadonlyMap<string, PackageListItem>;
}

/** Everything about what was clicked in the list, and the button that picks it. */
export function ShownChoice({ found }: ShownChoiceProps) {
  const t = useTranslate();
  const { shown$, onPickPackage } = usePicking();
  const shown = useValue(shown$);
  if (!shown) {
    return (
      <div className={styles.shown}>
        <EmptyState icon="i-hugeicons:package" title={t("packageStore.pickToRead")} />
      </div>
    );
  }
  const { packageName, version, blockName } = shown;
  // A component of its own, because its `usePackageInfo` is a hook and couldn't be called after
  // this condition. The name is passed once more since `shown` still has it as optional.
  if (blockName) return <ShownBlock {...shown} blockName={blockName} />;
  // The list may no longer hold what is shown, for instance after another search. The package can
  // still be read then, but has no button.
  const item = found.get(packageName);
  return (
    <div className={styles.shown}>
      <div className={styles.text} key={packageName} tabIndex={0}>
        <PackageDetail packageName={packageName} version={version} />
      </div>
      {onPickPackage && item && (
        <Button variant="primary" onClick={() => onPickPackage(item)}>
          {t("packageStore.selectPkg")}
        </Button>
      )}
    </div>
  );
}

function ShownBlock({ packageName, version, blockName }: PackageChoice & { readonly blockName: string }) {
  const t = useTranslate();
  const { onPickBlock } = usePicking();
  const { info, failure, isLoading, retry } = usePackageInfo(packageName, version);
  // Undefined while loading, but also when the request failed or the package has no such block;
  // `isLoading` tells the first case from the others.
  const block = info?.blocks.find((each) => each.blockName === blockName);
  // The key of the text changes with package and block, so another choice gets a new element and
  // doesn't start at the old scroll position.
  return (
    <div className={styles.shown}>
      <div className={styles.text} key={`${packageName} ${blockName}`} tabIndex={0}>
        {isLoading && <Skeleton lines={8} />}
        {!isLoading && !block && (
          <NoPackageInfo name={packageName} blockName={blockName} failure={failure} onRetry={retry} />
        )}
        {block && <BlockDetail block={block} />}
      </div>
      {onPickBlock && block && (
        <Button variant="primary" onClick={() => onPickBlock(block)}>
          {t("blockPicker.selectBlock")}
        </Button>
      )}
    </div>
  );
}
