import { withOwnTexts } from "#/pages/flow/model/translations/copy-translation";
import type { DesignerStore } from "../designer-store";
import type { XYPosition } from "../geometry";
import { placesOfCopies } from "../layout/beside-others";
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

/** Adds an empty comment at a place. */
export function createComment(designer: DesignerStore, position: XYPosition): CommentNodeStore {
  return createComments(designer, [{ rfNode: { position } }])[0]!;
}

/** Adds comments that look so. */
export function createComments(
  { comments, flow }: DesignerStore,
  looks: readonly NodeUIData[],
): readonly CommentNodeStore[] {
  let number = highestNumber([...comments.$.peek().values()]);
  let time = Date.now();
  const created = looks.map((look) => {
    while (comments.peek(`+comment-${time}`)) time++;
    const id = `+comment-${time++}`;
    const { title = `Comment #${++number}`, content = "" } = look;
    return new CommentNodeStore(id, { contentWidth: usualWidth, ...look, title, content }, flow.translations);
  });
  comments.change(created.map((comment) => [comment.nodeId, comment]));
  return created;
}

/** Adds the same comments a little further. What they refer to is copied, so that each can be changed alone. */
export function duplicateComments(
  designer: DesignerStore,
  originals: readonly CommentNodeStore[],
): readonly CommentNodeStore[] {
  const places = placesOfCopies(designer, originals);
  const looks = originals.map(({ ui }, index) => ({
    ...ui.uiData$.peek(),
    rfNode: { position: places[index]! },
  }));
  return createComments(designer, withOwnTexts(looks, designer.flow.translations.tables));
}

/** Of the titles that comments get where nobody has given them one. */
function highestNumber(comments: readonly CommentNodeStore[]): number {
  const numbers = comments.map(({ ui }) => Number(/^Comment #(\d+)$/.exec(ui.title$.peek() ?? "")?.[1] ?? 0));
  return numbers.filter(Number.isSafeInteger).reduce((a, b) => Math.max(a, b), 0);
}
