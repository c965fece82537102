import type { ContentSectionStore } from "#/pages/designer/core/sections/content-section-store";
import { FileEditor } from "#/pages/designer/kit/file-editor";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { watchHeight } from "#/pages/designer/kit/watch-height";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../designer-context";
import { ContentCard } from "./content-card";
import styles from "./scriptlet-section-view.module.css";
import type { SectionViewProps } from "./section-view";
import { WheelBox } from "./wheel-box";

/** The script that belongs to a node, to write in place. */
export function ScriptletSectionView({ section }: SectionViewProps) {
  const card = section as ContentSectionStore<"scriptlet", { readonly path: string }>;
  const { height$ } = card;
  const [t, words] = [useTranslate(), useDesignerTexts()];
  const { editable, services } = useDesigner();
  const { path } = card.content;
  return (
    <ContentCard
      section={card}
      title={words("scriptlet")}
      actions={[
        {
          title: t("scriptlet.openInNewTab"),
          icon: "i-material-symbols:open-in-new-rounded",
          onClick: () => void services.ide.openResource(path),
        },
      ]}
    >
      <WheelBox
        className={styles.frame}
        style={{ height: useValue(height$), maxHeight: useValue(height$) ? undefined : 600 }}
        onPointerDown={({ currentTarget }) => watchHeight(currentTarget, (height) => height$.set(height))}
      >
        <FileEditor open={services.project} path={path} readOnly={!editable} className={styles.editor!} />
      </WheelBox>
    </ContentCard>
  );
}
