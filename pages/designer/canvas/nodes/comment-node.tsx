/*
 * Draws a comment either as an empty frame or as a whole, with useNear deciding from the frame and
 * from hasFewComments. The whole one has a title, menus and a body that is either rendered
 * markdown or an editor for its source. Which body shows is kept in the comment store, so it
 * survives when the component goes. Typing in the editor reaches the store through setContent, and
 * the rendered text follows from there.
 */
import clsx from "clsx";
import { useRef } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import type { CommentNodeStore } from "#/pages/designer/core/comments/comment-node-store";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { ContentBox } from "#/pages/designer/kit/content-box";
import { LocalizedTextInput } from "#/pages/designer/kit/localized-text-input";
import { MiniButton } from "#/pages/designer/kit/mini-button";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useDisplayedText } from "#/pages/designer/kit/use-displayed-text";
import { useTextChange } from "#/pages/designer/kit/use-text-change";
import { useValue } from "#/pages/kit/use-value";
import { CodeEditor } from "#/pages/preview/code/code-editor";
import { AuthorMarkdown } from "#/pages/preview/markdown/author-markdown";
import { useDesigner } from "../designer-context";
import { HeadMenu } from "./head-menu";
import { FloatBar } from "./node-float-bar";
import { NodeFrame } from "./node-frame";
import { ActionItems, TitleContextMenu } from "./node-menu";
import { useCommentActions } from "./use-comment-actions";
import { useNear } from "./use-near";
import { useTitleSize } from "./use-title-size";
import styles from "./comment-node.module.css";
import headStyles from "./node-head.module.css";

interface CommentNodeProps {
  readonly comment: CommentNodeStore;
}

/** So few comments are drawn at once, with so few letters in all. */
const quicklyDrawn = { comments: 100, letters: 50_000 };

/**
 * The count comes first, so with too many comments no text is measured at all. Both limits are
 * inclusive: 100 comments of 500 letters make exactly 50,000 and still count as few, while 101
 * empty ones do not. A comment without content counts as zero letters.
 */
function hasFewComments({ comments }: Pick<DesignerStore, "comments">): boolean {
  if (comments.$.peek().size > quicklyDrawn.comments) return false;
  const lengths = Array.from(comments.$.peek().values(), ({ $ }) => $.content.peek()?.length ?? 0);
  return lengths.reduce((sum, length) => sum + length, 0) <= quicklyDrawn.letters;
}

/** A note, which people write as markdown. Of very many or long ones, each is drawn when people come close. */
export function CommentNode({ comment }: CommentNodeProps) {
  // Only the empty frame carries this ref. Once the whole comment has taken its place, it holds
  // null.
  const frame = useRef<HTMLDivElement>(null);
  if (useNear(frame, { isQuick: hasFewComments })) return <WholeComment comment={comment} />;
  // Has the same usual width and class as the whole comment. The empty head still carries the drag
  // handle class, so the comment can be moved before its text is drawn.
  return (
    <NodeFrame ref={frame} store={comment} usualWidth={350} className={styles.comment}>
      <header className={clsx(designerClasses.nodeDragHandle, headStyles.head, styles.head)} />
    </NodeFrame>
  );
}

/**
 * A component of its own, so that its hooks, with all they subscribe to, run only for comments
 * that are drawn in whole.
 */
function WholeComment({ comment }: CommentNodeProps) {
  const words = useDesignerTexts();
  const change = useTextChange();
  // Where this is false, the menus, the switch between text and source and the double click are
  // gone, and an empty comment shows no invitation to write.
  const { editable } = useDesigner();
  const content = useValue(comment.$.content);
  const showsSource = useValue(comment.showsSource$);
  // Serves the button in the head, the double click on the text and the button in an empty comment
  // alike.
  const toggle = () => comment.showsSource$.set(!showsSource);
  // Used twice: the menus list all of these, and the float bar leaves out the dangerous ones.
  const actions = useCommentActions(comment);
  const isSelected = useValue(comment.selected$);
  const language = useValue(comment.language$);
  // Meant for the second title in the head, which is hidden from screen readers because the text
  // field already has a label. It follows the language of the comment, as the field does.
  const shownTitle = useDisplayedText(comment.ui.title$, language);
  const titleSize = useTitleSize();
  // The same items appear with a right click on the title and in the menu of the head, so both
  // offer the same actions.
  const items = <ActionItems actions={actions} />;
  // Built ahead because it stands either inside a context menu or, for those who may not edit, by
  // itself. The hint contains the node id, which keeps the titles of different comments apart.
  const title = (
    <LocalizedTextInput
      quiet
      commits
      selects="double"
      className={headStyles.titleField}
      text$={comment.ui.title$}
      keyHint={`comment:${comment.nodeId}:title`}
      language={language}
      aria-label={words("blockEditor.title")}
      placeholder={words("blockEditor.nodeTitlePlaceholder")}
      readOnly={!editable}
    />
  );
  // The float bar is a sibling of the frame, not a part of it, and shows only while the comment is
  // selected and editable.
  return (
    <>
      {/* What deletes it stands in its menu. */}
      {editable && isSelected && <FloatBar actions={actions.filter(({ danger }) => !danger)} />}
      <NodeFrame store={comment} usualWidth={350} className={styles.comment}>
        <header
          ref={titleSize}
          className={clsx(designerClasses.nodeDragHandle, headStyles.head, styles.head)}
        >
          <i className="i-codicon:note" aria-hidden />
          {editable ? <TitleContextMenu items={items}>{title}</TitleContextMenu> : title}
          {editable && (
            <MiniButton
              label={words(showsSource ? "comment.preview" : "comment.source")}
              icon={showsSource ? "i-carbon:view" : "i-codicon:code"}
              onClick={toggle}
            />
          )}
          {editable && <HeadMenu>{items}</HeadMenu>}
          <span className={headStyles.farTitle} aria-hidden>
            {shownLine(shownTitle ?? "")}
          </span>
        </header>
        {showsSource ? (
          <ContentBox className={styles.source}>
            <CodeEditor
              autoFocus
              language="markdown"
              label={words("comment.source")}
              placeholder={words("nodeContent.addDescription")}
              text={content}
              onChange={(text) => change(() => comment.setContent(text))}
            />
          </ContentBox>
        ) : (
          <div
            className={clsx(styles.text, designerClasses.nodeDragHandle)}
            onDoubleClick={editable ? toggle : undefined}
          >
            {content && <AuthorMarkdown content={content} />}
            {!content && editable && (
              <button type="button" className={styles.empty} onClick={toggle}>
                <i className="i-codicon:go-to-file" aria-hidden /> {words("comment.editWithMarkdown")}
              </button>
            )}
          </div>
        )}
      </NodeFrame>
    </>
  );
}
