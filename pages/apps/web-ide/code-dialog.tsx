import { posixPath } from "#/base/posix-path";
import { FileEditor } from "#/pages/designer/kit/file-editor";
import { Dialog } from "#/pages/kit/dialog";
import type { OpenIde } from "./open-ide";
import styles from "./code-dialog.module.css";

interface CodeDialogProps {
  readonly open: OpenIde;
  readonly path: string;
}

/** A script of the project, to be written in. */
export function CodeDialog({ open, path }: CodeDialogProps) {
  return (
    <Dialog title={posixPath.basename(path)} width={800} onClose={() => open.ide.editingFile$.set(undefined)}>
      <FileEditor autoFocus open={open.project} path={path} className={styles.code!} />
    </Dialog>
  );
}
