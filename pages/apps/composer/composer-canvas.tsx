import { EmptyState } from "#/pages/kit/empty-state";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { CodeDialog } from "../web-ide/code-dialog";
import { EditorPane } from "../web-ide/editor-pane";
import type { OpenIde } from "../web-ide/open-ide";

/** Shows the workflow as soon as there is one: nobody has to choose it. */
export function ComposerCanvas({ open }: { readonly open: OpenIde }) {
  const t = useTranslate();
  const path = useValue(open.ide.focusedResource$);
  const edited = useValue(open.ide.editingFile$);
  if (path === undefined) {
    return <EmptyState icon="i-carbon:3d-curve-auto-colon" title={t("flowComposerChat.noWorkflow")} />;
  }
  return (
    <>
      <EditorPane open={open} />
      {edited !== undefined && <CodeDialog key={edited} open={open} path={edited} />}
    </>
  );
}
