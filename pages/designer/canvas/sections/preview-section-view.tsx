/*
 * Draws the preview that a run of the node has left in the section's content, and nothing as long
 * as there is none. previewOf turns the payload into a view and, for some payloads, the arguments
 * of a download. PreviewOrigin adds to the title where the preview comes from.
 */
import type { Readable } from "#/base/cell";
import { saveToService } from "#/pages/client/save-to/page-save-to";
import { NodeStore } from "#/pages/designer/core/graph/node-store";
import type { NodePreview } from "#/pages/designer/core/run/node-run";
import type { ContentSectionStore } from "#/pages/designer/core/sections/content-section-store";
import { ContentBox } from "#/pages/designer/kit/content-box";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { DesignerIcon } from "#/pages/kit/icons/designer-icon";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { previewOf } from "#/pages/preview/preview-kinds";
import { ContentSection } from "./content-section";
import type { SectionViewProps } from "./section-view";

type PreviewSection = ContentSectionStore<
  "preview",
  { readonly preview$: Readable<NodePreview | undefined> }
>;

/** Something to look at that a run of the node has made. */
export function PreviewSectionView({ node, section }: SectionViewProps) {
  const own = section as PreviewSection;
  const [t, words] = [useTranslate(), useDesignerTexts()];
  const { run } = useAction();
  const preview = useValue(own.content.preview$);
  // Where previewOf gives nothing, the card still appears, with an empty box and no download
  // button.
  const shown = preview && previewOf(preview.payload, { kind: "node", name: node.nodeId });
  if (!preview) return null;
  const { download } = shown ?? {};
  return (
    <ContentSection
      section={own}
      title={words("preview")}
      titleSuffix={<PreviewOrigin node={node} preview={preview} />}
      actions={
        download && [
          {
            title: words("widgetAction.download"),
            icon: "i-material-symbols:download-rounded",
            // download is the list of arguments for save. A failure is told through run with the
            // text given here.
            onClick: () =>
              void run(() => saveToService.save(...download), { failed: t("chat.file-preview.failed") }),
          },
        ]
      }
    >
      <ContentBox height$={own.height$} isPicture={/^(image|video)$/.test(preview.payload.type)}>
        {shown?.view}
      </ContentBox>
    </ContentSection>
  );
}

/** Tells several previews of one node apart: by the node inside the block that has made each, and its own name. */
function PreviewOrigin({ node, preview }: Pick<SectionViewProps, "node"> & { preview: NodePreview }) {
  // With the inner node "n2" titled "Resize" and the payload id "p1" this reads "Resize • p1". If
  // n2 can't be looked up, it reads "• n2 • p1", and with neither id it stays empty.
  const { innerNodeId, payload } = preview;
  // Read without a hook: a changed title or icon shows only when something else renders this
  // again.
  const block = node instanceof NodeStore ? node.meta.$.blockMeta.peek() : undefined;
  // Only a subflow has nodes to look the id up in; for other blocks the bare id has to do.
  const inner =
    innerNodeId !== undefined && block?.blockType === "subflow" ? block.nodes.peek(innerNodeId) : undefined;
  const name = inner ? inner.$.title.peek() || innerNodeId : innerNodeId && `• ${innerNodeId}`;
  return (
    <>
      {inner && <DesignerIcon src={inner.$.icon.peek()} />}
      {[name, payload.id && `• ${payload.id}`].filter(Boolean).join(" ")}
    </>
  );
}
