import { useMemo } from "react";
import { derive } from "#/base/cell";
import { posixPath } from "#/base/posix-path";
import { Dialog } from "#/pages/kit/dialog";
import { useValue } from "#/pages/kit/use-value";
import { CodeEditor } from "#/pages/preview/code/code-editor";
import { codeLanguageOf } from "#/pages/preview/code/code-language";
import styles from "./code-dialog.module.css";
import type { OpenIde } from "./open-ide";

interface CodeDialogProps {
  readonly open: OpenIde;
  readonly path: string;
}

/** A script of the project, to be edited. Every edit goes into the project at once. */
export function CodeDialog({ open, path }: CodeDialogProps) {
  const { files, project } = open.project;
  const text = useValue(useMemo(() => derive(() => project.files.get(path)), [project, path]));
  const name = posixPath.basename(path);
  return (
    <Dialog title={name} width={800} onClose={() => open.ide.editingFile$.set(undefined)}>
      <CodeEditor
        autoFocus
        className={styles.code}
        label={name}
        language={codeLanguageOf(path)}
        // What an installed package brings isn't ours to change.
        readOnly={text === undefined}
        text={text ?? files.read(path) ?? ""}
        onChange={(next) => files.write(path, next)}
      />
    </Dialog>
  );
}
