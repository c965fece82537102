/*
 * Shows the script of a node in an editor inside the node, with buttons that open the
 * documentation and the script itself in the IDE. The path in the section's content leads
 * everything: the editor, the height, the resource to open and the choice of documentation. The
 * editor can only be written in while the designer is editable.
 */
import { deployment } from "#/pages/client/deployment";
import { openInNewTab } from "#/pages/client/open-in-new-tab";
import type { ContentSectionStore } from "#/pages/designer/core/sections/content-section-store";
import { ContentBox } from "#/pages/designer/kit/content-box";
import { FileEditor } from "#/pages/designer/kit/file-editor";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useLanguage, useTranslate } from "#/pages/kit/use-translate";
import type { Language } from "#/texts/language";
import { useDesigner } from "../designer-context";
import { scriptHeight } from "../nodes/script-height";
import { ContentSection } from "./content-section";
import type { SectionViewProps } from "./section-view";
import styles from "./scriptlet-section-view.module.css";

/** The script that belongs to a node, to write in place. */
export function ScriptletSectionView({ section }: SectionViewProps) {
  const own = section as ContentSectionStore<"scriptlet", { readonly path: string }>;
  const [t, words] = [useTranslate(), useDesignerTexts()];
  const language = useLanguage();
  const { editable, services } = useDesigner();
  const { path } = own.content;
  // unseenHeight is worked out from the text of the script, beside the height$ that the section
  // keeps.
  return (
    <ContentSection
      section={own}
      title={words("scriptlet")}
      actions={[
        {
          title: t("scriptlet.openDocs"),
          icon: "i-codicon:book",
          onClick: () => openInNewTab(documentationUrl(language, path)),
        },
        {
          title: t("scriptlet.openInNewTab"),
          icon: "i-material-symbols:open-in-new-rounded",
          onClick: () => void services.ide.openResource(path),
        },
      ]}
    >
      <ContentBox
        height$={own.height$}
        unseenHeight={scriptHeight(services.project.files.read(path))}
        className={styles.frame}
      >
        <FileEditor
          wraps
          open={services.project}
          path={path}
          readOnly={!editable}
          className={styles.editor!}
        />
      </ContentBox>
    </ContentSection>
  );
}

/** Where people read what such a script can do, in the language of the interface. */
function documentationUrl(language: Language, script: string): string {
  // Only the ending .py leads to the Python page; any other path, one without an ending too, leads
  // to the Node.js page.
  const page = `/docs/workflow-engine/${script.endsWith(".py") ? "python" : "nodejs"}-sdk-api`;
  // For "main.py" the path is /docs/workflow-engine/python-sdk-api/ in English and
  // /zh-CN/docs/workflow-engine/python-sdk-api in any other language, where no slash follows. As
  // it starts with a slash, it replaces a path that productSiteURL may have.
  return new URL(language === "en" ? `${page}/` : `/zh-CN${page}`, deployment().productSiteURL).href;
}
