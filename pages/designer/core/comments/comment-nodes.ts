import { duplicateTranslation } from "#/pages/flow/model/translations/copy-translation";
import type { DesignerStore } from "../designer-store";
import type { XYPosition } from "../geometry";
import { besideOthers } from "../layout/beside-others";
import type { NodeUIData } from "../layout/node-ui-data";
import { CommentNodeStore } from "./comment-node-store";

const usualWidth = 350;

/** Shows these comments of the layout, and no others. */
export function showComments({ comments, flow, layout }: DesignerStore, ids: readonly string[]): void {
  comments.replace(
    ids.map((id) => [
      id,
      comments.peek(id) ?? new CommentNodeStore(id, layout.dataOf("commentNodes", id), flow.translations),
    ]),
  );
}

/** Adds a comment at a place, empty unless it is to look like another. */
export function createComment(
  { comments, flow }: DesignerStore,
  position: XYPosition,
  like: NodeUIData = {},
): CommentNodeStore {
  let time = Date.now();
  while (comments.peek(`+comment-${time}`)) time++;
  const id = `+comment-${time}`;
  const { title = nextTitle([...comments.$.peek().values()]), content = "" } = like;
  const data = { contentWidth: usualWidth, ...like, title, content, rfNode: { position } };
  const comment = new CommentNodeStore(id, data, flow.translations);
  comments.set(id, comment);
  return comment;
}

/** Adds the same comment a little further. What that refers to is copied, so that each can be changed alone. */
export function duplicateComment(
  designer: DesignerStore,
  { ui }: CommentNodeStore,
  offset: XYPosition = { x: 50, y: 50 },
): CommentNodeStore {
  const { x, y } = ui.position$.peek() ?? { x: 0, y: 0 };
  const [place] = besideOthers(designer, [{ x: x + offset.x, y: y + offset.y }]);
  const copy = createComment(designer, place!, ui.uiData$.peek());
  const { tables } = designer.flow.translations;
  for (const part of ["title", "content"] as const) {
    const text$ = copy.ui[`${part}$`];
    text$.set(duplicateTranslation(text$.peek(), tables, `comment:${copy.nodeId}:${part}`));
  }
  return copy;
}

function nextTitle(comments: readonly CommentNodeStore[]): string {
  const numbers = comments.map(({ ui }) => Number(/^Comment #(\d+)$/.exec(ui.title$.peek() ?? "")?.[1] ?? 0));
  return `Comment #${Math.max(0, ...numbers.filter(Number.isSafeInteger)) + 1}`;
}
