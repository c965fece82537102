/*
 * Renders a disk as a row with its name and host path. What can be done with it is worked out once
 * as a list, which then feeds both the buttons in the row and the context menu, so the two offer
 * the same. A disk without actions is a bare row.
 */
import clsx from "clsx";
import { ContextMenu, ContextMenuTrigger } from "#/pages/kit/context-menu";
import { IconButton } from "#/pages/kit/icon-button";
import { ListRow } from "#/pages/kit/list-row";
import { MenuContent, MenuItem } from "#/pages/kit/menu";
import { useTranslate } from "#/pages/kit/use-translate";
import { type Driver, diskIconOf } from "./driver";
import styles from "./driver-item.module.css";

interface DriverItemProps {
  readonly driver: Driver;
  readonly isActive?: boolean;
  /**
   * Runs on a right click too, so the row reacts before or without a menu.
   */
  readonly onClick?: () => void;
  readonly onDoubleClick?: (driver: Driver) => void;
  /**
   * Offered only together with showDriverActions, and not for an undeletable disk.
   */
  readonly onRemove?: (driver: Driver) => void;
  readonly onMigrate?: (driver: Driver) => void;
  /** Offers what can be done with the disk. */
  readonly showDriverActions?: boolean;
  readonly compactView?: boolean;
}

/** A disk in a list of such. */
export function DriverItem(props: DriverItemProps) {
  const { driver, isActive = false, onClick, onDoubleClick, onRemove, onMigrate } = props;
  const { showDriverActions = false, compactView = false } = props;
  const t = useTranslate();
  const { containerDirName, hostPath, undeletable, canMigrate } = driver;
  // Needs both a disk that can be moved and a caller that handles it; otherwise the value is falsy
  // and is dropped below. The mount dialog passes no onMigrate, so its rows offer removal alone.
  const migrating = canMigrate &&
    onMigrate && { label: t("storage.migrate-disk"), icon: "i-hugeicons:folder-export", run: onMigrate };
  const removing = !undeletable &&
    onRemove && { label: t("storage.remove-disk"), icon: "i-hugeicons:delete-02", run: onRemove };
  // Keeps the order, with migrating before removing. The icons differ, which lets them serve as
  // keys.
  const actions = showDriverActions ? [migrating, removing].filter((action) => !!action) : [];
  const row = (
    <ListRow
      icon={diskIconOf(driver)}
      current={isActive}
      className={clsx(styles.disk, isActive && "is-active", compactView && "compact-view")}
      title={containerDirName}
      onClick={onClick}
      onDoubleClick={() => onDoubleClick?.(driver)}
      onContextMenu={onClick}
      actions={actions.map(({ label, icon, run }) => (
        <IconButton
          key={icon}
          label={`${label} ${containerDirName}`}
          icon={icon}
          onClick={() => run(driver)}
        />
      ))}
    >
      {containerDirName}
      <small>{hostPath}</small>
    </ListRow>
  );
  // Spares such a row a context menu that would open empty.
  if (actions.length === 0) return row;
  return (
    <ContextMenu>
      <ContextMenuTrigger>{row}</ContextMenuTrigger>
      <MenuContent>
        {actions.map(({ label, icon, run }) => (
          <MenuItem key={icon} onClick={() => run(driver)}>
            <i className={icon} aria-hidden />
            {label}
          </MenuItem>
        ))}
      </MenuContent>
    </ContextMenu>
  );
}
