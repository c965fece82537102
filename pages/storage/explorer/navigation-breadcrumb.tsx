/*
 * Turns the current path into a row of steps: the disk or a general title for the root, then the
 * last folders. Folders between them are gathered in a menu, so a long path stays short. Clicking
 * a step or a menu item enters its folder through the store, and the row follows the path that the
 * store then reports.
 */
import { cell } from "#/base/cell";
import { shownLine } from "#/base/foreign-text/shown-line";
import { splitPathSegments } from "#/base/posix-path";
import { Menu, MenuContent, MenuItem, MenuTrigger } from "#/pages/kit/menu";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { DiskMenu } from "./disk-menu";
import type { ExplorerStore } from "./explorer-store";
import styles from "./navigation-breadcrumb.module.css";

/**
 * Stands in for a store without disks, so that the hook below is called with a cell on each
 * render.
 */
const noDisk$ = cell(undefined);

/** So many folders show their own name at the end of a long path. */
const tailSegments = 2;

/** The way from the first folder to the one that is shown, for going back. */
export function NavigationBreadcrumb({ store }: { readonly store: ExplorerStore }) {
  const t = useTranslate();
  const path = useValue(store.$.currentPath$);
  const disk = useValue(store.disks?.currentDriver$ ?? noDisk$);
  const names = splitPathSegments(path);
  // Paths are built from the raw names, and only the shown name passes through shownLine. /a/b/c/
  // gives /a/, /a/b/ and /a/b/c/; the closing slash lets the last one equal the current path.
  const folders = names.map((name, index) => {
    return { name: shownLine(name), path: `/${names.slice(0, index + 1).join("/")}/` };
  });
  const enter = (folder: string) => void store.enterDirectory(folder);
  // For /a/b/c/d/ this holds a and b, while c and d stay visible. With two folders or fewer it is
  // empty, and no menu is drawn.
  const hidden = folders.slice(0, -tailSegments);
  // The root comes first, so index 1 is the first visible folder, and the menu of hidden ones is
  // drawn just before it. At the root itself this is the only step.
  const shown = [
    { name: disk?.containerDirName ?? t("storage.nav-title"), path: "/" },
    ...folders.slice(-tailSegments),
  ];
  return (
    <nav className={styles.path} aria-label={t("storage.current-path")}>
      {store.disks && <DiskMenu disks={store.disks} />}
      <ol>
        {shown.map((folder, index) => (
          <li key={folder.path}>
            {index === 1 && hidden.length > 0 && (
              <Menu>
                <MenuTrigger className={styles.more} aria-label={hidden.map(({ name }) => name).join(" / ")}>
                  …
                </MenuTrigger>
                <MenuContent>
                  {hidden.map((each) => (
                    <MenuItem key={each.path} onClick={() => enter(each.path)}>
                      <i className="i-hugeicons:folder-01" />
                      {each.name}
                    </MenuItem>
                  ))}
                </MenuContent>
              </Menu>
            )}
            {folder.path === path ? (
              <span aria-current="location" title={folder.name}>
                {folder.name}
              </span>
            ) : (
              <button
                type="button"
                title={folder.name}
                data-taker={folder.path}
                onClick={() => enter(folder.path)}
              >
                {folder.name}
              </button>
            )}
          </li>
        ))}
      </ol>
    </nav>
  );
}
