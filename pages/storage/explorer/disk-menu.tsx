/*
 * Draws a button with a menu of the store's disks and enters the one that is clicked. The list is
 * read as a live value, so the button comes and goes with it.
 */
import { IconButton } from "#/pages/kit/icon-button";
import { Menu, MenuContent, MenuItem, MenuTrigger } from "#/pages/kit/menu";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { diskIconOf } from "../disks/driver";
import type { ExplorerDisks } from "./explorer-store";

/** Leads to another disk. */
export function DiskMenu({ disks }: { readonly disks: ExplorerDisks }) {
  const t = useTranslate();
  const drivers = useValue(disks.drivers$);
  // This return has to stay below the hooks, which must run in the same order on each render, with
  // or without drivers.
  if (drivers.length === 0) return null;
  return (
    <Menu>
      <MenuTrigger render={<IconButton label={t("storage.my-disks")} icon="i-hugeicons:home-01" />} />
      <MenuContent>
        {drivers.map((driver) => (
          <MenuItem key={driver.containerDirName} onClick={() => void disks.enterDriver(driver)}>
            <i className={diskIconOf(driver)} aria-hidden />
            {driver.containerDirName}
          </MenuItem>
        ))}
      </MenuContent>
    </Menu>
  );
}
