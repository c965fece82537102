/*
 * A button with a popover that sums up a package: its names, what it is for and its blocks.
 * `PackageInfoButton` has only the trigger and the frame; `PackageInfo` inside asks the registry
 * through `usePackageInfo` and fills in what comes back. The button in the popover's header leads
 * on to the package, by `onView` if that was given and otherwise to the hub in a new tab.
 */
import { shownLine } from "#/base/foreign-text/shown-line";
import { openInNewTab } from "#/pages/client/open-in-new-tab";
import { packageHubUrl } from "#/pages/client/package-hub";
import { IconButton } from "#/pages/kit/icon-button";
import { InSteps } from "#/pages/kit/in-steps";
import { Popover, PopoverContent, PopoverTrigger } from "#/pages/kit/popover";
import { Skeleton } from "#/pages/kit/skeleton";
import { useTranslate } from "#/pages/kit/use-translate";
import { PackageIcon } from "./package-icon";
import { usePackageInfo } from "./use-package-info";
import styles from "./package-info-button.module.css";

interface PackageInfoProps {
  readonly packageName: string;
  /** Shows the package where it is used; by default its page on the public hub. */
  readonly onView?: () => void;
}

/** Opens what there is to know of a package: what it is for, and its blocks. */
export function PackageInfoButton(props: PackageInfoProps) {
  const t = useTranslate();
  return (
    <Popover>
      <PopoverTrigger
        render={<IconButton label={t("chat.mcp.expand-details")} icon="i-hugeicons:information-circle" />}
      />
      <PopoverContent label={t("chat.mcp.expand-details")} side="bottom" align="end">
        <PackageInfo {...props} />
      </PopoverContent>
    </Popover>
  );
}

/**
 * The header doesn't wait for the registry. For a package `tea` with the title `Tea Time` the
 * heading reads `tea` at first, then `Tea Time` with `tea` beneath it; without a title the name
 * stands there once. Blocks follow the same pattern, and one without an icon of its own takes the
 * package's.
 */
function PackageInfo({ packageName, onView }: PackageInfoProps) {
  const t = useTranslate();
  // No version is passed, as the button knows only the name. When loading ends without `info`, the
  // same short notice is shown whatever the cause.
  const { info, isLoading } = usePackageInfo(packageName);
  return (
    <div className={styles.info}>
      <header className={styles.head}>
        <PackageIcon src={info?.icon} className={styles.icon} />
        <div className={styles.names}>
          <strong>{info?.title || shownLine(packageName)}</strong>
          {info?.title && <span className={styles.second}>{shownLine(packageName)}</span>}
        </div>
        <IconButton
          label={t("chat.packageInfo.gotoCommunity")}
          icon="i-hugeicons:link-square-02"
          onClick={onView ?? (() => openInNewTab(packageHubUrl(packageName)))}
        />
      </header>
      {isLoading && <Skeleton lines={4} />}
      {!isLoading && !info && t("packageStore.noPackageInfo")}
      {info && (
        <div className={styles.more}>
          <p className={styles.second}>{shownLine(info.description ?? "")}</p>
          <h4>{t("publishStore.sharedBlocks")}</h4>
          {info.blocks.length === 0 && <em>{t("packageStore.noBlocksInPackage")}</em>}
          <ul>
            <InSteps
              lines={2}
              items={info.blocks}
              draw={({ blockName, title, description = "", icon }) => (
                <li key={blockName}>
                  <PackageIcon src={icon || info.icon} className={styles.icon} />
                  <div className={styles.names}>
                    <strong title={shownLine(blockName)}>{title || shownLine(blockName)}</strong>
                    {title && <span className={styles.second}>{shownLine(blockName)}</span>}
                    {description && (
                      <span className={styles.second} title={shownLine(description)}>
                        {shownLine(description)}
                      </span>
                    )}
                  </div>
                </li>
              )}
            />
          </ul>
        </div>
      )}
    </div>
  );
}
