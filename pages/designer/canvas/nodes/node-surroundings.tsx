/*
 * Gives the nodes of a canvas two contexts: one for editing translations, one with the settings
 * that handle editors share. It serves both a flow and a single task block, and tells them apart
 * by the class of the designer. Both context values are memoized, since a new object on each
 * render would make their readers render again.
 */
import { type ReactNode, useMemo } from "react";
import { useNavigate } from "react-router";
import { routes } from "#/pages/client/routes";
import type { TaskBlockDesigner } from "#/pages/designer/blocks/task-block-designer";
import { DesignerStore } from "#/pages/designer/core/designer-store";
import { HandleEditorProvider } from "#/pages/designer/handles/handle-editor-provider";
import { TranslationsContext } from "#/pages/designer/kit/translation-editing";
import { useValue } from "#/pages/kit/use-value";
import { useViewOfPanels } from "../use-view-of-panels";
import { zoomLook } from "./detail-level";

interface NodeSurroundingsProps {
  readonly designer: DesignerStore | TaskBlockDesigner;
  readonly children: ReactNode;
}

/** What the nodes of one canvas share: the width of their settings, and the texts of their package. */
export function NodeSurroundings({ designer, children }: NodeSurroundingsProps) {
  const { services, view } = designer;
  const isFlow = designer instanceof DesignerStore;
  // The hook has to stand before the ||. With the terms swapped, a task block would skip it, and
  // React needs the same hooks on each render.
  const hidesErrors = useValue(view.viewMode$) === "block" || !isFlow;
  const navigate = useNavigate();
  const showSettings = useViewOfPanels();
  const editor = useMemo(
    () => ({
      hidesErrors,
      // A block is for others too, who have secrets of their own.
      offersVaultTemplates: !isFlow,
      openVault: () => void navigate(routes.secrets),
      inputWidgets$: services.project.workspace.$.inputWidgets,
      settingsWidth$: view.settingsPanelWidth$,
      showSettings,
      zoom$: zoomLook({ view }).zoom$,
    }),
    [services, view, isFlow, hidesErrors, navigate, showSettings],
  );
  // A flow and a block each hold the translations and the package they belong to, so texts are
  // released in the package that is being edited.
  const { packageMeta, translations } = isFlow ? designer.flow : designer.block;
  const texts = useMemo(
    () => ({ translations, release: (reference: string) => packageMeta.releaseTexts([reference]) }),
    [packageMeta, translations],
  );
  return (
    <TranslationsContext value={texts}>
      <HandleEditorProvider editor={editor}>{children}</HandleEditorProvider>
    </TranslationsContext>
  );
}
