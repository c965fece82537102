/*
 * Opens a project script in a dialog with a file editor, and clears `editingFile$` on closing. The
 * title comes from the node that uses the script, and follows that node's title while the dialog
 * is open.
 */
import { useMemo } from "react";
import { derive } from "#/base/cell";
import { posixPath } from "#/base/posix-path";
import { FileEditor } from "#/pages/designer/kit/file-editor";
import type { PackageMeta } from "#/pages/flow/model/package/package-meta";
import { Dialog } from "#/pages/kit/dialog";
import { useValue } from "#/pages/kit/use-value";
import type { OpenIde } from "./open-ide";
import styles from "./code-dialog.module.css";

interface CodeDialogProps {
  readonly open: OpenIde;
  readonly path: string;
}

/** A script of the project, to be written in. That of a node is called like its node. */
export function CodeDialog({ open, path }: CodeDialogProps) {
  const { packageMeta } = open.project.workspace;
  // With no such node, or one whose title is missing or empty, the dialog shows the file's base
  // name.
  const nodeTitle = useValue(
    useMemo(() => derive(() => titleOfNode(packageMeta, path)), [packageMeta, path]),
  );
  return (
    <Dialog
      title={nodeTitle || posixPath.basename(path)}
      width={800}
      onClose={() => open.ide.editingFile$.set(undefined)}
    >
      <FileEditor autoFocus open={open.project} path={path} className={styles.code!} />
    </Dialog>
  );
}

/**
 * Goes through the nodes of all flows and takes the first whose script entry equals the path
 * exactly. Later nodes with the same script don't affect the title.
 */
function titleOfNode(packageMeta: PackageMeta, script: string): string | undefined {
  const nodes = packageMeta.flowLikes().flatMap((flow) => [...flow.nodes.$.value.values()]);
  return nodes.find((node) => node.$.scriptletEntry.value === script)?.$.title.value;
}
