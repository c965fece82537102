import { useContext, useLayoutEffect, useRef, useState } from "react";
import { noop } from "#/base/noop";
import { posixPath } from "#/base/posix-path";
import { sleep } from "#/base/sleep";
import { TaskQueue } from "#/base/task-queue";
import type { SectionAction } from "#/pages/designer/handles/sections/section-card";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { WorkspaceFiles } from "#/pages/flow/workspace/files/workspace-files";
import { Note } from "#/pages/kit/note";
import { StartOnClick } from "#/pages/kit/start-on-click";
import { ThemeContext } from "#/pages/kit/theme/theme-context";
import { useTranslate } from "#/pages/kit/use-translate";
import { useAnyDesigner } from "../designer-context";
import { type PackageCode, PackageCodeFrame } from "./package-code-frame";
import type { CodeAction, CodeResource } from "./package-code-script";
import styles from "./package-code-view.module.css";

/** What buttons the code of packages can have. */
const actionIcons = {
  openInNewTab: "i-material-symbols:open-in-new-rounded",
  download: "i-material-symbols:download-rounded",
  openDocs: "i-codicon:book",
  attachFile: "i-codicon:attach",
  reload: "i-codicon:refresh",
} as const;
const isActionType = (type: string): type is keyof typeof actionIcons => Object.hasOwn(actionIcons, type);

/** Browsers take pictures, styles and scripts by their types alone. */
const fileTypes = new Map([
  [".svg", "image/svg+xml"],
  [".css", "text/css"],
  [".js", "text/javascript"],
  [".mjs", "text/javascript"],
  [".json", "application/json"],
]);

/** What goes to the frame with the code. */
const mostLetters = 20_000_000;

interface PackageCodeViewProps extends Pick<PackageCode, "exportName" | "fields" | "cells"> {
  /** The module, as the project's files name it. */
  readonly path: string;
  /** Hears which buttons the code wants on its section. */
  readonly onActions: (actions: readonly SectionAction[]) => void;
}

/** What a package draws by code of its own. Give fields and cells that stay the same while it does. */
export function PackageCodeView(props: PackageCodeViewProps) {
  const { files } = useAnyDesigner().services.project;
  return (
    <StartOnClick code={files.peek(props.path) ?? ""}>
      <CodeInTurn {...props} />
    </StartOnClick>
  );
}

/** A flow may have hundreds of them, and each takes the window a moment, and the browser longer. */
const starts = new TaskQueue(2);
/** The next one doesn't wait longer for code that keeps its frame from loading. */
const longestStartMs = 1000;

function CodeInTurn(props: PackageCodeViewProps) {
  const [endTurn, setEndTurn] = useState<() => void>();
  useLayoutEffect(() => {
    let leave = noop;
    let isGone = false;
    const begin = (end: () => void) => {
      leave = end;
      setEndTurn(() => end);
    };
    void starts.enqueue(() => (isGone ? undefined : new Promise<void>(begin)));
    return () => {
      isGone = true;
      leave();
    };
  }, []);
  return endTurn && <RunningCode {...props} onStarted={endTurn} />;
}

interface RunningCodeProps extends PackageCodeViewProps {
  readonly onStarted: () => void;
}

function RunningCode({ path, exportName, fields, cells, onActions, onStarted }: RunningCodeProps) {
  const [t, words] = [useTranslate(), useDesignerTexts()];
  const { files } = useAnyDesigner().services.project;
  const isDark$ = useContext(ThemeContext)!.$.darkMode;
  const place = useRef<HTMLDivElement>(null);
  const [failure, setFailure] = useState<string>();
  // Before the page changes, so that the frame is still there when it ends.
  useLayoutEffect(() => {
    const code = files.peek(path); // what has been agreed to
    const forget = () => setFailure(undefined);
    const fail = (reason: string) => {
      console.error(`[PackageCode] ${path} failed: ${reason}`);
      setFailure(reason);
    };
    if (code === undefined) {
      fail(t("blockDesigner.sourceNotFound"));
      onStarted();
      return forget;
    }
    const show = (actions: readonly CodeAction[]) =>
      onActions(
        actions.flatMap(({ type, title }) =>
          isActionType(type)
            ? {
                icon: actionIcons[type],
                title: title ?? words(`widgetAction.${type}`),
                onClick: () => frame.press(type),
              }
            : [],
        ),
      );
    const end = (reason: string) => {
      frame.dispose();
      fail(reason);
    };
    const frame = new PackageCodeFrame(
      { code, exportName, fields, cells, resources: resourcesOf(files, path, code), isDark$ },
      {
        onActions: show,
        onHeight: (height) => (frame.element.style.height = `${Math.min(height, 2000)}px`),
        onFail: end,
        onFlood: () => end(t("chat.iframe.stopped")),
      },
    );
    frame.element.className = styles.frame!;
    frame.element.ariaLabel = words("blockEditor.renderTitle");
    place.current!.append(frame.element);
    void Promise.race([frame.ready, sleep(longestStartMs)]).then(onStarted);
    return () => {
      frame.end();
      forget();
    };
  }, [files, path, exportName, fields, cells, onActions, onStarted, isDark$, t, words]);
  return (
    <>
      {failure !== undefined && <Note tone="warning">{failure}</Note>}
      <div ref={place} className="holds-frame" />
    </>
  );
}

/** The code gets their addresses at once, so the files have to be there before it asks. */
function resourcesOf(files: WorkspaceFiles, path: string, code: string): Record<string, CodeResource> {
  if (!code.includes("resolveStaticResource")) return {};
  const folder = posixPath.dirname(path);
  let letters = 0;
  return Object.fromEntries(
    files.pathsIn(folder).flatMap((own) => {
      const text = files.read(own) ?? "";
      letters += text.length;
      const type = fileTypes.get(posixPath.extname(own)) ?? "text/plain";
      return letters > mostLetters ? [] : [[own.slice(folder.length + 1), { text, type }] as const];
    }),
  );
}
