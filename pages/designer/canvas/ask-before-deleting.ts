import type { CommentNodeStore } from "#/pages/designer/core/comments/comment-node-store";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import type { DesignerTranslate } from "#/pages/designer/core/designer-texts";
import { deleteNodes, namesOf } from "#/pages/designer/core/edits/delete-nodes";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { askWhether } from "#/pages/kit/confirmation";

type Deletable = NodeStore | CommentNodeStore;

/** Deletes nodes once people have said that they shall go. */
export async function deleteWhenConfirmed(
  designer: DesignerStore,
  words: DesignerTranslate,
  stores: readonly Deletable[],
): Promise<void> {
  if (await askBeforeDeleting(words, stores)) deleteNodes(designer, stores);
}

/** Asks whether nodes shall really go. Links go without a question. */
export async function askBeforeDeleting(
  words: DesignerTranslate,
  stores: readonly Deletable[],
): Promise<boolean> {
  if (stores.length === 0) return true;
  const shortcut = /Mac/.test(navigator.platform) ? "Cmd + Shift + Delete" : "Ctrl + Shift + Delete";
  const [question, hint] = words("nodeActions.deleteConfirm", { name: namesOf(stores), shortcut }).split(
    "\n",
  );
  return askWhether({
    title: words("nodeActions.delete"),
    object: question!,
    consequence: hint,
    action: words("nodeActions.delete"),
    danger: true,
  });
}
