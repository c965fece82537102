/*
 * Shows the dialog for mounting folders, fed by the session's mount points and the paths of the
 * attached files. It proposes the first attached file's folder that no removable mount covers yet.
 */
import { hostServices } from "#/pages/client/host-services";
import { localPathOf } from "#/pages/client/local-path";
import { lazyView } from "#/pages/kit/lazy-module";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { mountedDisksOf } from "../../data/chat-store-of";

interface MountDiskProps {
  /** What is attached: its folder may be the one that the tools shall see. */
  readonly files: readonly File[];
  readonly onClose: () => void;
}

const DriverAdd = lazyView(async () => (await import("#/pages/storage/disks/driver-add")).DriverAdd);

/** Opens folders of this machine to the chat's tools, and closes them again. */
export function MountDisk({ files, onClose }: MountDiskProps) {
  const t = useTranslate();
  const disks = mountedDisksOf(useWebStore());
  // The first mount point is set apart: it is listed as undeletable and is not consulted for the
  // proposal.
  const [fixed, ...mounted] = useValue(disks.mountPoints$);
  // "/home/a/b.png" gives "/home/a". Files without a local path, or directly under "/", drop out.
  const folders = files.map(localPathOf).flatMap((path) => path?.replace(/[\\/][^\\/]*$/, "") || []);
  const proposed = folders.find((folder) => !mounted.some(({ hostPath }) => isWithin(folder, hostPath)));
  return (
    <DriverAdd
      drivers={[{ ...fixed!, undeletable: true }, ...mounted]}
      mountDriver={(driver) => disks.mount(driver)}
      removeDriver={(driver) => disks.remove(driver)}
      selectFolder={() => hostServices!.host.selectFolder(t("chat.dialog-title"))}
      onCancel={onClose}
      {...(proposed && { initialHostPath: proposed })}
    />
  );
}

/**
 * The character after the prefix must be a separator, so "/data/ab" is not within "/data/a".
 */
const isWithin = (folder: string, parent: string): boolean =>
  folder === parent || (folder.startsWith(parent) && /[\\/]/.test(folder[parent.length]!));
