/*
 * Checks that a package can't get at the user's stored files by proposing their paths as input
 * values. It crosses many schemas with many proposed values, sends each through the steps an
 * applet's inputs take, and records the paths for which a run would ask for links. No combination
 * may ask for one.
 */
import { expect, test } from "vitest";
import type { InputHandleDef } from "#/pages/flow/model/handle-definition";
import { offeredInputs } from "#/pages/flow/workspace/registry/offered-input";
import { inputsOf, proposedValueOf, shownFromStart } from "../run-form/input-values";
import { withAddresses } from "../run-form/paths/file-addresses";
import { linkInputFiles } from "../run-form/readable-inputs";
import { appletOfBlock } from "./applet-data";

const text = { type: "string" };
const [file, folder, save] = ["file", "dir", "save"].map((widget) => ({ ...text, "ui:widget": widget }));
const storage = "/zavik-driver/zavik-storage";
/**
 * The same place written in different ways, with and without a trailing slash or a "." segment, so
 * a plain comparison of prefixes wouldn't be enough.
 */
const paths = [storage, `${storage}/`, `${storage}/a.pdf`, `${storage}/a/`, `/zavik-driver/./zavik-storage/`];
/**
 * Each of the 5 paths bare, in a list and in a list of lists: 15 values.
 */
const values = paths.flatMap((path) => [path, [path], [[path]]]);
const types = [
  text,
  file!,
  folder!,
  save!,
  { ...text, format: "uri" },
  { type: "array", items: file },
  { type: "array", items: { ...text, format: "uri" } },
  ...values.map((value) => ({ enum: [value, "b"], "ui:options": { labels: ["Small", "Large"] } })),
];
/**
 * 7 plain schemas and 15 enums make 22 types. Each comes without a value and with each of the 15,
 * which gives 352 proposals.
 */
const proposals: readonly InputHandleDef[] = types.flatMap((json_schema) =>
  [undefined, ...values].map((value) => ({ handle: "x", json_schema, value })),
);

/** The paths for which a run of a block asks for links. */
async function linked(inputHandleDefs: readonly InputHandleDef[], x: unknown): Promise<readonly string[]> {
  // Filled by the callback that is asked for links, so it stays empty when no input counts as a
  // file.
  const asked: string[] = [];
  await linkInputFiles({ blockName: "a", inputHandleDefs }, { x }, async (wanted) => {
    asked.push(...wanted);
    return wanted;
  });
  return asked;
}

test("whatever a package proposes, and says later of the same input, it gets no file that nobody has chosen", async () => {
  const types = [file!, folder!, { type: "array", items: file }];
  const others = types.map((json_schema): InputHandleDef => ({ handle: "x", json_schema }));
  for (const first of proposals) {
    // Each proposal is tried alone and followed by a second definition of the same handle, which
    // may turn a harmless text into a file input.
    for (const defs of [[first], ...others.map((other) => [first, other])]) {
      const inputHandleDefs = offeredInputs(defs);
      const block = { blockName: "a", packageId: "a-1.0.0", inputHandleDefs } as never;
      const [def] = inputsOf(block);
      const shown = shownFromStart(proposedValueOf(def!, "a", 0), def!);
      const kept = appletOfBlock(block).presetInputs!["x"];
      // Covers the value as the form shows it, the same with an address added, and the value kept
      // in the applet when a later version of the block declares the input as a file.
      const asked = [
        await linked(inputHandleDefs, shown),
        await linked(inputHandleDefs, withAddresses(shown, ["https://a.test/b.png"])),
        ...(await Promise.all(others.map((other) => linked([other], kept)))),
      ];
      // `defs` stands on both sides so that a failure prints the combination that caused it.
      expect({ defs, asked: asked.flat() }).toEqual({ defs, asked: [] });
    }
  }
});
