/*
 * Plays one designer's comments against a layout text that comes from elsewhere, with files and
 * save queue replaced by stubs in memory. The store hands its text producer to the stubbed queue,
 * and the test calls that producer itself instead of waiting for the save delay.
 */
import { expect, test } from "vitest";
import { ReactiveMap } from "#/base/reactive-map";
import { DesignerUIStore } from "./designer-ui-store";
import { NodeUIStore } from "./node-ui-store";

test("a comment that another window has written stays, and none that was deleted here comes back", () => {
  const layoutOf = (...ids: string[]) =>
    JSON.stringify({ commentNodes: Object.fromEntries(ids.map((id) => [id, { content: id }])) });
  let produce: () => string | null | undefined = () => undefined;
  const store = new DesignerUIStore({
    manifestPath: "/app/workspace/flows/tea/flow.zv.yaml",
    files: { read: () => layoutOf("kept", "deleted"), write: () => {}, freePath: (path) => path },
    saves: { schedule: (_path, next) => (produce = next), collect: () => {} },
    canSave: () => true,
  });
  // `dataOf` prefers what a placed comment looks like now, and falls back to what the store
  // remembers.
  const opened = (ids: readonly string[]) =>
    ids.map((id) => [id, { ui: new NodeUIStore(store.dataOf("commentNodes", id)) }] as const);
  const comments = new ReactiveMap(opened(store.idsOf("commentNodes")));
  store.follow("commentNodes", comments);
  comments.delete("deleted");
  comments.change(opened(store.takeOver(layoutOf("kept", "deleted", "foreign"))));
  expect(JSON.parse(produce()!)).toEqual(JSON.parse(layoutOf("kept", "foreign")));
  // The store lets go first, as its `dispose` asks.
  store.dispose();
  comments.dispose();
});
