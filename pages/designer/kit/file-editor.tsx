import { useEffect, useState } from "react";
import { isPathInside, posixPath } from "#/base/posix-path";
import { workspacePath } from "#/pages/client/workspace-paths";
import { EditedFile } from "#/pages/flow/workspace/project/edited-file";
import type { OpenProject } from "#/pages/flow/workspace/project/open-project";
import { Note } from "#/pages/kit/note";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { CodeEditor } from "#/pages/preview/code/code-editor";
import { codeLanguageOf } from "#/pages/preview/code/code-language";

interface FileEditorProps {
  readonly open: Pick<OpenProject, "files" | "project">;
  readonly path: string;
  readonly readOnly?: boolean;
  readonly wraps?: boolean;
  readonly autoFocus?: boolean;
  /** Gives the editor its height; without one it is as high as its text. */
  readonly className?: string;
}

/** The text of a file that an open project sees. People write in its own ones; those of packages they only read. */
export function FileEditor({ open, path, ...props }: FileEditorProps) {
  if (isPathInside(path, workspacePath())) return <OwnFile {...props} open={open} path={path} />;
  return <FileText {...props} path={path} text={open.files.read(path)} readOnly />;
}

function OwnFile({ open, path, ...props }: FileEditorProps) {
  const openFile = () => new EditedFile(open.project, path);
  const [shown, setShown] = useState(() => ({ path, count: 0, file: openFile() }));
  const { count, file } = shown;
  if (shown.path !== path) {
    // Whoever writes in a file goes on there when it has to lie elsewhere.
    const isSame = file.path === path;
    setShown(isSame ? { ...shown, path } : { path, count: count + 1, file: openFile() });
  }
  useEffect(() => () => file.dispose(), [file]);
  return (
    <div style={{ display: "contents" }} onBlur={() => file.settle()}>
      <FileText
        {...props}
        key={count}
        path={path}
        text={useValue(file.text$)}
        onChange={(text) => file.write(text)}
      />
    </div>
  );
}

interface FileTextProps extends Omit<FileEditorProps, "open"> {
  readonly text: string | undefined;
  readonly onChange?: (text: string) => void;
}

function FileText({ path, text, ...props }: FileTextProps) {
  const t = useTranslate();
  if (text === undefined) return <Note>{t("blockDesigner.sourceNotFound")}</Note>;
  return (
    <CodeEditor {...props} text={text} language={codeLanguageOf(path)} label={posixPath.basename(path)} />
  );
}
