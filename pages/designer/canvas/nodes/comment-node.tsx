import clsx from "clsx";
import type { CommentNodeStore } from "#/pages/designer/core/comments/comment-node-store";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { MiniButton } from "#/pages/designer/kit/mini-button";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useValue } from "#/pages/kit/use-value";
import { ChatMarkdown } from "#/pages/preview/markdown/chat-markdown";
import { useDesigner } from "../designer-context";
import styles from "./comment-node.module.css";

/** A note, which people write as markdown. */
export function CommentNode({ comment }: { readonly comment: CommentNodeStore }) {
  const t = useDesignerTexts();
  const { editable } = useDesigner();
  const content = useValue(comment.$.content);
  const showsSource = useValue(comment.showsSource$) || (editable && content === "");
  const toggle = () => comment.showsSource$.set(!comment.showsSource$.peek());
  return (
    <div
      className={styles.comment}
      style={{ width: useValue(comment.ui.contentWidth$) ?? 350 }}
      data-selected={useValue(comment.selected$) || undefined}
    >
      <header className={clsx(designerClasses.nodeDragHandle, styles.head)}>
        <i className="i-codicon:note" aria-hidden />
        <DesignerInput
          quiet
          selects="double"
          className={styles.title}
          value={useValue(comment.$.title) ?? ""}
          readOnly={!editable}
          onCommit={(title) => comment.ui.title$.set(title)}
        />
        {editable && (
          <MiniButton
            label={t(showsSource ? "comment.preview" : "comment.source")}
            icon={showsSource ? "i-carbon:view" : "i-codicon:code"}
            onClick={toggle}
          />
        )}
      </header>
      {showsSource ? (
        <DesignerInput
          multiline
          className={styles.source}
          placeholder={t("nodeContent.addDescription")}
          value={content}
          onCommit={(text) => comment.setContent(text)}
        />
      ) : (
        <div
          className={clsx(styles.text, designerClasses.nodeDragHandle)}
          onDoubleClick={editable ? toggle : undefined}
        >
          <ChatMarkdown content={content} />
        </div>
      )}
    </div>
  );
}
