/*
 * Shows a dialog in which a folder and its name in the container are chosen, and mounts the two as
 * a disk. The outer component keeps the state of the running work, while the inner form keeps what
 * has been entered and starts afresh when another folder is proposed. Picking a folder fills in
 * both fields; mounting first checks that the name is free, then waits for the work and closes the
 * dialog if it succeeded. Disks that may be removed are listed above the fields.
 */
import { useState } from "react";
import { Button } from "#/pages/kit/button";
import { Dialog } from "#/pages/kit/dialog";
import { Field } from "#/pages/kit/fields/field";
import { TextInput } from "#/pages/kit/fields/text-input";
import { IconButton } from "#/pages/kit/icon-button";
import { Note } from "#/pages/kit/note";
import { toast } from "#/pages/kit/toast";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { containerNameFromHostPath, containerNamePattern } from "./container-name";
import type { Driver } from "./driver";
import { DriverItem } from "./driver-item";
import styles from "./driver-add.module.css";

interface DriverAddProps {
  /**
   * A rejection counts as a failure, and the dialog then stays open.
   */
  readonly mountDriver: (driver: Driver) => Promise<void>;
  /** Lets the user pick a folder of the machine. */
  readonly selectFolder: () => Promise<string | undefined>;
  /**
   * Called after a successful mount as well, not only when the user gives up.
   */
  readonly onCancel: () => void;
  /** Those that are mounted already. */
  readonly drivers: readonly Driver[];
  /** Takes one of them away again. */
  readonly removeDriver: (driver: Driver) => Promise<void>;
  /** The folder of a file that the tools can't reach yet. */
  readonly initialHostPath?: string;
}

/** Mounts a folder as a disk, so that the chat's tools reach the files in it. */
export function DriverAdd(props: DriverAddProps) {
  const { initialHostPath = "" } = props;
  // A folder that has just been mounted isn't proposed any more, and its form goes before the work has ended.
  const mounting = useAction();
  // The key gives each proposed folder a form of its own; without it the fields would keep the
  // former folder, as their initial values are read only once.
  return <MountForm key={initialHostPath} {...props} initialHostPath={initialHostPath} mounting={mounting} />;
}

interface MountFormProps extends DriverAddProps {
  readonly initialHostPath: string;
  /**
   * Comes from the parent, so it outlives a form that is replaced during a mount.
   */
  readonly mounting: ReturnType<typeof useAction>;
}

function MountForm({
  mountDriver,
  selectFolder,
  onCancel,
  drivers,
  removeDriver,
  initialHostPath,
  mounting,
}: MountFormProps) {
  const t = useTranslate();
  const [hostPath, setHostPath] = useState(initialHostPath);
  // Derived from the path only at the start; afterwards the user may write another name without
  // changing the path.
  const [containerDirName, setName] = useState(() => containerNameFromHostPath(initialHostPath));
  // Apart from mounting, so that an open folder picker doesn't make the mount button busy.
  const picking = useAction();
  const removable = drivers.filter(({ undeletable }) => !undeletable);
  // For "/home/alex/My Files" the name is "my files", whose space doesn't fit: the button is
  // disabled and the field shows an error until the name is changed. An empty name doesn't fit
  // either.
  const isNameRight = containerNamePattern.test(containerDirName);

  async function pick(): Promise<void> {
    const folder = await selectFolder();
    // Nothing was picked, so both fields stay as they are.
    if (folder === undefined) return;
    setHostPath(folder);
    // Replaces a name written by hand, too.
    setName(containerNameFromHostPath(folder));
  }
  async function mount(): Promise<void> {
    // Looks through all disks, including those that can't be removed and so aren't listed in the
    // dialog.
    if (drivers.some((driver) => driver.containerDirName === containerDirName)) {
      toast.error(t("storage.container-name-exists", { containerName: containerDirName }));
      return;
    }
    // A failed mount gives no true result here, so the dialog stays with its entries for another
    // try. Removing a disk runs through the same action, so the button is busy during that as
    // well.
    if (await mounting.run(() => mountDriver({ hostPath, containerDirName }))) onCancel();
  }

  return (
    <Dialog
      title={t("storage.mount-disk")}
      onClose={onCancel}
      actions={
        <>
          <Button onClick={onCancel}>{t("storage.cancel")}</Button>
          <Button
            variant="primary"
            disabled={!isNameRight || hostPath === ""}
            busy={mounting.isBusy}
            onClick={() => void mount()}
          >
            {t("storage.mount")}
          </Button>
        </>
      }
    >
      <div className={styles.form}>
        {removable.length > 0 && (
          <section aria-label={t("storage.my-disks")}>
            {removable.map((driver) => (
              <DriverItem
                key={driver.containerDirName}
                driver={driver}
                showDriverActions
                onRemove={() => void mounting.run(() => removeDriver(driver))}
              />
            ))}
          </section>
        )}
        {initialHostPath && <Note>{t("storage.mount-tips")}</Note>}
        <Field label={t("storage.host-path")} required>
          <div className={styles.path}>
            <TextInput
              value={hostPath}
              placeholder={t("storage.host-path-placeholder")}
              onChange={setHostPath}
            />
            <IconButton
              label={t("storage.host-path-placeholder")}
              icon="i-hugeicons:folder-open"
              onClick={() => void picking.run(pick)}
            />
          </div>
        </Field>
        <Field
          label={t("storage.container-dir-name")}
          required
          error={hostPath && !isNameRight ? t("storage.container-name-error-tips") : undefined}
        >
          <TextInput value={containerDirName} onChange={setName} />
        </Field>
      </div>
    </Dialog>
  );
}
