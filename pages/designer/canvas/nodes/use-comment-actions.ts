/*
 * Builds the list of actions for one comment from its present state. Subscribing to the
 * translation key and the language keeps the language entry up to date: a comment has either the
 * switch to the other language or the entry that makes it translatable, never both. The actions
 * carry their own handlers, so a menu only has to draw and call them.
 */
import type { CommentNodeStore } from "#/pages/designer/core/comments/comment-node-store";
import { duplicateComments } from "#/pages/designer/core/comments/comment-nodes";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useTextChange } from "#/pages/designer/kit/use-text-change";
import { useLanguage } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { deleteWhenConfirmed } from "../ask-before-deleting";
import { useDesigner } from "../designer-context";
import type { NodeAction } from "./node-actions";

/**
 * What people can do with a comment, in the order in which every menu shows it. It can be read in the other language, too,
 * once it has its texts in both.
 */
export function useCommentActions(comment: CommentNodeStore): readonly NodeAction[] {
  const words = useDesignerTexts();
  const change = useTextChange();
  const designer = useDesigner();
  const interfaceLanguage = useLanguage();
  const isTranslated = useValue(comment.$.translationKey) !== undefined;
  // A comment without a language of its own follows the interface.
  const language = useValue(comment.language$) ?? interfaceLanguage;
  // Anything but "en" leads to "en": a comment shown in "zh-CN" offers English, one in "en" offers
  // "zh-CN".
  const other = language === "en" ? "zh-CN" : "en";
  return [
    {
      key: "$duplicate",
      label: words("nodeActions.duplicate"),
      icon: "i-codicon:copy",
      // The copies are handed to `goOnWith`, so the designer carries on with them and not with the
      // original.
      onClick: () => designer.goOnWith(duplicateComments(designer, [comment])),
    },
    isTranslated
      ? {
          key: "$toggleLanguage",
          label: words("nodeActions.toggleLanguage", { lang: words(`l10n.${other}`) }),
          icon: "i-codicon:globe",
          onClick: () => comment.language$.set(other),
        }
      : {
          key: "$enableI18n",
          label: words("l10n.createKey"),
          icon: "i-codicon:globe",
          onClick: () => change(() => comment.makeTranslatable()),
        },
    {
      key: "$delete",
      label: words("nodeActions.delete"),
      icon: "i-codicon:trash",
      danger: true,
      onClick: () => deleteWhenConfirmed(designer, words, [comment]),
    },
  ];
}
