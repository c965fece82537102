/*
 * Draws the breadcrumb and, beside it, the buttons for refreshing, making a folder and uploading.
 * Each button goes straight to the store, and the proposed name of a new folder is the button's
 * own translated label. An upload button appears only where the store has the matching method.
 * That method is looked up again once files are picked, so a store must keep it for as long as the
 * header is shown.
 */
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import type { ExplorerStore } from "./explorer-store";
import { NavigationBreadcrumb } from "./navigation-breadcrumb";
import { pickFiles } from "./pick-files";
import styles from "./explorer-header.module.css";

/** Tells which folder one sees, and puts new things into it. */
export function ExplorerHeader({ store }: { readonly store: ExplorerStore }) {
  const t = useTranslate();
  return (
    <header className={styles.header}>
      <NavigationBreadcrumb store={store} />
      <div className={styles.tools}>
        <IconButton
          label={t("storage.nav-refresh")}
          icon="i-hugeicons:refresh"
          onClick={() => void store.refreshDirectory()}
        />
        <IconButton
          label={t("storage.nav-new-folder")}
          icon="i-hugeicons:folder-add"
          onClick={() => store.startNewDirectory(t("storage.nav-new-folder"))}
        />
        {store.uploadFolder && (
          <IconButton
            label={t("storage.nav-upload-folder")}
            icon="i-hugeicons:folder-upload"
            onClick={() => pickFiles("folder", (files) => store.uploadFolder!(files))}
          />
        )}
        {store.uploadFiles && (
          <IconButton
            label={t("storage.nav-upload-files")}
            icon="i-hugeicons:upload-01"
            tooltip={false}
            onClick={() => pickFiles("files", (files) => store.uploadFiles!(files))}
          >
            {t("storage.nav-upload-files")}
          </IconButton>
        )}
      </div>
    </header>
  );
}
