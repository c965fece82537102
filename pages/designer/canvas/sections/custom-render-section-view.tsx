import { posixPath } from "#/base/posix-path";
import type { ContentSectionStore } from "#/pages/designer/core/sections/content-section-store";
import { DesignerButton } from "#/pages/designer/kit/designer-button";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useDesigner } from "../designer-context";
import { ContentCard } from "./content-card";
import type { SectionViewProps } from "./section-view";

/** What a block draws on its nodes by code of its own. */
export function CustomRenderSectionView({ section }: SectionViewProps) {
  const card = section as ContentSectionStore<"customRender", { readonly path: string }>;
  const words = useDesignerTexts();
  const { services } = useDesigner();
  const { path } = card.content;
  return (
    <ContentCard section={card} title={words("customRender")}>
      <DesignerButton title={path} onClick={() => void services.ide.openResource(path)}>
        {posixPath.basename(path)}
      </DesignerButton>
    </ContentCard>
  );
}
