/*
 * Removes packages through the rendered list and checks what the package manifest holds
 * afterwards. The first test looks at the parsed dependencies, the second at the written text,
 * where values that aren't texts must survive.
 */
import { cleanup, screen } from "@testing-library/react";
import { afterEach, expect, test } from "vitest";
import { openTestProject } from "#/pages/flow/workspace/project/test-project";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { Dependencies } from "./dependencies";

afterEach(leaveUser);

test("a project loses the package that people have pointed at, and no other, once they agree", async () => {
  const versions = { maps: "1.0.0", tea: "2.0.0", weather: "3.0.0" };
  const project = await openTestProject({
    "package.zv.yaml": JSON.stringify({ dependencies: versions }),
    "subflows/main/subflow.zv.yaml": `nodes:
      - {node_id: pot, task: "tea::brew"}
      - {node_id: party, subflow: "tea::serve"}
      - {node_id: rain, task: "weather::forecast"}`,
  });
  await renderForUser(<Dependencies open={{ project } as never} />);
  const left = () => project.workspace.packageMeta.manifest.$.dependencies.peek();
  await press("Delete tea");
  await screen.findByText(/pot, party\b/); // stop working without it
  // Cancelling must leave all three versions as they were, which shows that nothing is written
  // before consent.
  await press("Cancel");
  expect(left()).toEqual(versions);
  await press("Delete tea");
  await press("Delete");
  expect(left()).toEqual({ maps: "1.0.0", weather: "3.0.0" });
  cleanup();
  await project.close();
});

test("a package whose version isn't written as a text is listed, and stays as it is until it is removed", async () => {
  // The values are a number, nothing at all and a text. The key `toString` is also a name that
  // plain objects inherit.
  const project = await openTestProject({
    "package.zv.yaml": "dependencies: {maps: 2, toString: , tea: 1.0.0}",
  });
  await renderForUser(<Dependencies open={{ project } as never} />);
  // The order matters, since each expected text is what remains after the removals so far: first
  // tea goes, then maps.
  for (const [name, left] of [
    ["tea", "dependencies:\n  maps: 2\n  toString:\n"],
    ["maps", "dependencies:\n  toString:\n"],
  ]) {
    await press(`Delete ${name}`);
    await press("Delete");
    expect(project.workspace.packageMeta.manifest.takeText()).toBe(left);
  }
  cleanup();
  await project.close();
});
