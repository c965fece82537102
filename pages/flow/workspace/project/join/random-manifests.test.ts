/*
 * Tries joinFiles on manifests that RandomYaml writes. Each seed gives a base text, one edit of
 * each side is applied to a copy of its own, and the joined file must hold the same data as both
 * edits applied in a row to a third copy. The seed also picks the pair of edits and stands in the
 * message of a failure, next to the text and what was joined. Comments are checked separately,
 * since parsed data doesn't hold them.
 */
import { expect, test } from "vitest";
import { parseDocument } from "yaml";
import { isRecord } from "#/base/is-record";
import { createManifest, type ManifestOf } from "../../../model/manifest/manifest";
import { RandomYaml } from "../../../model/yaml/random-yaml";
import { parseYaml } from "../../../model/yaml/yaml-text";
import { joinFiles } from "./join-files";

/** As many as one likes: SEEDS=10000 npx vitest run --project unit pages/flow/workspace/project/join/random */
const seeds = Number(process.env.SEEDS ?? 300);
const path = "/app/workspace/flows/tea/flow.zv.yaml";

type Edit = (flow: ManifestOf<"flow">) => void;

const setInput =
  (handle: string, value: unknown): Edit =>
  (flow) => {
    const { inputs_from } = flow.nodes.peek("b")!.$$;
    const inputs = inputs_from.peek() ?? [];
    const others = inputs.filter((input) => input.handle !== handle);
    // Once the old entry is out, its index is still the place where it stood: of x, y and z,
    // setting y leaves x and z, and the new y goes in at 1. A new handle has index -1 and goes to
    // the end.
    const index = inputs.findIndex((input) => input.handle === handle);
    inputs_from.set(others.toSpliced(index < 0 ? others.length : index, 0, { handle, value }));
  };

/** No edit of ours changes what one of theirs does. */
const ours: readonly Edit[] = [
  ({ $$ }) => $$.title.set("Ours"),
  (flow) => flow.nodes.peek("b")!.$$.title.set("Ours"),
  (flow) => flow.upsertNodes([{ node_id: "ours", title: "Ours" }]),
  setInput("x", "ours"),
  setInput("ours", { a: 1 }),
];
const theirs: readonly Edit[] = [
  ({ $$ }) => $$.icon.set("theirs"),
  (flow) => flow.nodes.peek("b")!.$$.description.set("one\ntwo"),
  (flow) => flow.upsertNodes([{ node_id: "theirs", title: "Theirs" }]),
  setInput("y", "theirs"),
  setInput("theirs", [1]),
];

test("whatever way a file is written, both edits are in it as if one had made them, with all comments", () => {
  for (let seed = 1; seed <= seeds; seed++) {
    const text = new RandomYaml(seed).write();
    if (parseYaml(text).errors.length > 0) continue;
    // 25 seeds in a row go through all 25 pairs: seed 7 takes ours[2] and theirs[1]. Another edit
    // in either list needs other divisors here.
    const [own, other] = [ours[seed % 5]!, theirs[Math.floor(seed / 5) % 5]!];
    const after = (...edits: readonly Edit[]) => {
      const flow = createManifest("flow", path, text, true);
      for (const edit of edits) edit(flow);
      return flow.takeText() ?? text;
    };
    const [base, changed, inCloud] = [text, after(own), after(other)].map((file) => new Map([[path, file]]));
    const { files, gaveWay } = joinFiles({ base: base!, ours: changed!, theirs: inCloud!, prefer: "ours" });
    const joined = files.get(path)!;
    const at = `seed ${seed}\n${text}\n-----\n${joined}`;
    expect(gaveWay, at).toEqual([]);
    expect(parseYaml(joined).errors, at).toEqual([]);
    expect(dataOf(joined), at).toEqual(dataOf(after(own, other)));
    // An edit may drop comments along with what it replaces, so only those that both sides still
    // have are asked for.
    const kept = commentsIn(changed!.get(path)!).filter((comment) => inCloud!.get(path)!.includes(comment));
    expect(commentsIn(joined), at).toEqual(expect.arrayContaining(kept));
  }
});

const commentsIn = (text: string): readonly string[] => text.match(/c\d+c/g) ?? [];

/** Who has added something first comes first, so lists whose entries have names are taken as maps. */
function dataOf(text: string): unknown {
  const byName = (data: unknown): unknown => {
    if (Array.isArray(data)) {
      const names = data.map((item: unknown) => isRecord(item) && (item["node_id"] ?? item["handle"]));
      // One entry without a name is enough to compare the whole list in its order. An empty list
      // counts as named and becomes an empty record.
      return names.every(Boolean)
        ? Object.fromEntries(data.map((item, index) => [names[index], byName(item)]))
        : data.map(byName);
    }
    if (!isRecord(data)) return data;
    return Object.fromEntries(Object.entries(data).map(([key, value]) => [key, byName(value)]));
  };
  return byName(parseDocument(text).toJS());
}
