import { type ReactNode, useMemo } from "react";
import { derive } from "#/base/cell";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { HandleEditorContext, useHandleEditor } from "#/pages/designer/handles/handle-editor-context";
import { TranslationsContext } from "#/pages/designer/kit/translation-editing";

interface NodeSurroundingsProps {
  readonly designer: DesignerStore;
  readonly children: ReactNode;
}

/** What the nodes of one canvas share: the width of their settings, and the texts of their package. */
export function NodeSurroundings({ designer, children }: NodeSurroundingsProps) {
  const { flow, view } = designer;
  const outer = useHandleEditor();
  const editor = useMemo(
    () => ({
      ...outer,
      settingsWidth$: view.settingsPanelWidth$,
      zoom$: derive(() => view.viewport$.value?.zoom ?? 1),
    }),
    [outer, view],
  );
  const { packageMeta, translations } = flow;
  const texts = useMemo(
    () => ({ translations, release: (reference: string) => packageMeta.releaseTexts([reference]) }),
    [packageMeta, translations],
  );
  return (
    <TranslationsContext value={texts}>
      <HandleEditorContext value={editor}>{children}</HandleEditorContext>
    </TranslationsContext>
  );
}
