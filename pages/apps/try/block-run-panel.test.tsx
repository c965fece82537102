/*
 * Starts a block from its panel, with a stubbed `fetch` and cloud files kept in memory, and checks
 * what is sent and which task is shown afterwards.
 */
import { waitFor } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { noop } from "#/base/noop";
import { replaceDeployment } from "#/pages/client/deployment";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { memoryCloudFiles } from "#/pages/storage/data/memory-cloud-files";
import { BlockRunPanel } from "./block-run-panel";

afterEach(() => {
  leaveUser();
});

test("a run gets links to the user's cloud files, which it couldn't read by their paths, and then shows", async () => {
  const restore = replaceDeployment({ endpoints: { PROD: { cloudTaskURL: "https://tasks.test" } } });
  // Each request gets the same answer, whose id `new` is what the panel has to pass on.
  const fetch = vi.fn<typeof globalThis.fetch>(async () => Response.json({ taskID: "new" }));
  vi.stubGlobal("fetch", fetch);
  const block = {
    packageName: "prints",
    packageVersion: "1.0.0",
    blockName: "print",
    blockResourceName: "prints::print",
    inputHandleDefs: [{ handle: "photo", json_schema: { type: "string", "ui:widget": "file" } }],
  };
  // The entered path has a prefix before `/lake.jpg`, the name under which the files in memory
  // hold it.
  const entered$ = cell(new Map([["photo", "/zavik-driver/zavik-storage/lake.jpg"]]));
  const cloudFiles = memoryCloudFiles({ "/lake.jpg": "lake" });
  const tryStore = { enteredFor: () => entered$, dispose: noop };
  const show = vi.fn();
  await renderForUser(<BlockRunPanel block={block as never} taskId="" onShowTask={show} />, {
    cloudFiles,
    tryStore,
  });
  await press("Run");
  // The task is created asynchronously, so the callback is waited for. The request has been made
  // by then, and its body can be read.
  await waitFor(() => expect(show).toHaveBeenCalledWith("new"));
  expect(fetch.mock.lastCall![1]!.body).toContain("https://files.test/lake.jpg");
  restore();
});
