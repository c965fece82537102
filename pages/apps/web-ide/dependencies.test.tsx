import { cleanup } from "@testing-library/react";
import { afterEach, expect, test } from "vitest";
import { openTestProject } from "#/pages/flow/workspace/project/test-project";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { Dependencies } from "./dependencies";

afterEach(leaveUser);

test("a project loses the package that people have pointed at, and no other, once they agree", async () => {
  const versions = { maps: "1.0.0", tea: "2.0.0", weather: "3.0.0" };
  const project = await openTestProject({
    "package.zv.yaml": JSON.stringify({ dependencies: versions }),
  });
  await renderForUser(<Dependencies open={{ project } as never} />);
  const left = () => project.workspace.packageMeta.manifest.$.dependencies.peek();
  await press("Delete tea");
  await press("Cancel");
  expect(left()).toEqual(versions);
  await press("Delete tea");
  await press("Delete");
  expect(left()).toEqual({ maps: "1.0.0", weather: "3.0.0" });
  cleanup();
  await project.close();
});
