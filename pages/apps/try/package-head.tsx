/*
 * Draws the head of a package: its icon, names and version, links to the places it belongs to, and
 * the buttons for what one can do with it. Nearly everything comes from `info`; only the star
 * depends on shared state, the list of starred names in the try store. A new conversation is
 * opened by navigating to the chat with the package's name in the query.
 */
import type { ReactNode } from "react";
import { useNavigate } from "react-router";
import { shownAddress } from "#/base/foreign-text/shown-address";
import { shownLine } from "#/base/foreign-text/shown-line";
import { isWebAddress } from "#/base/web-address";
import { openInNewTab } from "#/pages/client/open-in-new-tab";
import { packageHubUrl } from "#/pages/client/package-hub";
import { routes } from "#/pages/client/routes";
import type { RegistryPackageInfo } from "#/pages/flow/workspace/registry/package-info-cache";
import { Button } from "#/pages/kit/button";
import { IconButton } from "#/pages/kit/icon-button";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { PackageIcon } from "#/pages/packages/package-icon";
import { useWebStore } from "#/pages/session/web-store-provider";
import { tryStoreOf } from "./try-store";
import styles from "./try-page.module.css";

interface PackageHeadProps {
  readonly info: RegistryPackageInfo;
  /**
   * The head only reports the wish; showing the readme is up to the parent.
   */
  readonly onShowReadme: () => void;
  /** Further buttons. */
  readonly children: ReactNode;
}

/** Names a package, and leads to where it is at home and where it is used. */
export function PackageHead({ info, onShowReadme, children }: PackageHeadProps) {
  const t = useTranslate();
  const navigate = useNavigate();
  const { packageName, packageVersion, title, icon, repositoryUrl } = info;
  // Serves as the target and also as the label of its button, so one can read where it leads
  // before pressing.
  const hub = packageHubUrl(packageName);
  return (
    <header className={styles.head}>
      <PackageIcon src={icon} className={styles.icon} />
      <div className={styles.names}>
        <h2>{title || shownLine(packageName)}</h2>
        <div className={styles.about}>
          {title && title !== packageName && <span>{shownLine(packageName)}</span>}
          <span>
            <i className="i-hugeicons:tag-01" aria-hidden /> {shownLine(packageVersion)}
          </span>
          <IconButton label={hub} icon="i-hugeicons:link-square-02" onClick={() => openInNewTab(hub)} />
          {isWebAddress(repositoryUrl) && (
            <IconButton
              label={shownAddress(repositoryUrl)}
              icon="i-hugeicons:github"
              onClick={() => openInNewTab(repositoryUrl)}
            />
          )}
          <IconButton label={t("try.viewReadme")} icon="i-hugeicons:book-open-01" onClick={onShowReadme} />
        </div>
      </div>
      <div className={styles.actions}>
        <Button
          icon="i-hugeicons:bubble-chat-add"
          onClick={() => void navigate(`${routes.chat}?${new URLSearchParams({ tool: packageName })}`)}
        >
          {t("chat.sider.new-conversation")}
        </Button>
        <StarButton packageName={packageName} />
        {children}
      </div>
    </header>
  );
}

/**
 * A component of its own, so that a change in the starred names or in the busy state redraws this
 * button and not the whole head.
 */
function StarButton({ packageName }: { readonly packageName: string }) {
  const t = useTranslate();
  const store = tryStoreOf(useWebStore());
  // Label, icon and pressed state follow the store and not the click, so they change only when the
  // list of names does.
  const isStarred = useValue(store.$.starredPackageNames$).includes(packageName);
  // The toggle goes through `run`, whose `isBusy` marks the button in the meantime.
  const { isBusy, run } = useAction();
  return (
    <IconButton
      label={t(isStarred ? "try.unstarPackage" : "try.starPackage")}
      icon={isStarred ? "i-fa6-solid:star" : "i-hugeicons:star"}
      className={isStarred ? styles.starred : undefined}
      aria-pressed={isStarred}
      busy={isBusy}
      onClick={() => void run(() => store.toggleStarPackage(packageName))}
    />
  );
}
