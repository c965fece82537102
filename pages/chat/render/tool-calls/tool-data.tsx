import type { ComponentProps } from "react";
import { hostServices } from "#/pages/client/host-services";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { JsonViewer } from "#/pages/preview/json/json-viewer";
import { useMessageContext } from "../message-context";

/** What a tool was given or has answered, as a tree that leads to the files which it names on the user's machine. */
export function ToolData(tree: ComponentProps<typeof JsonViewer>) {
  const t = useTranslate();
  const { run } = useAction();
  const toHostPaths = useValue(useMessageContext().toHostPaths$);
  const host = hostServices?.host;

  function revealInOS(path: string) {
    const hostPath = toHostPaths(path);
    if (!host || hostPath === path) return undefined;
    return () => void run(() => host.showItemInFolder(hostPath), { failed: t("chat.file-preview.failed") });
  }
  return <JsonViewer disableTopLevelExpand revealInOS={revealInOS} {...tree} />;
}
