import { DesignerButton } from "#/pages/designer/kit/designer-button";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { HandleContext } from "#/pages/flow/handles/handle-context";

/** Leads an author to where a handle gets what people shall choose from. */
export function DefineOptionsButton({ context }: { readonly context: HandleContext }) {
  const words = useDesignerTexts();
  const { isSettingsOpen$ } = context;
  return (
    <DesignerButton disabled={!isSettingsOpen$} onClick={() => isSettingsOpen$?.set(!isSettingsOpen$.peek())}>
      {`<${words("inputHandleEditor.defineOptions")}>`}
    </DesignerButton>
  );
}
