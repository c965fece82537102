/*
 * Runs the start script of the package as real child processes that share one home and one browser
 * profile. The test goes through three starts in a fixed order, since each depends on what the one
 * before has left in that folder: a window with its cloud, then a window that is open already,
 * then the remains of a killed program.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { readdirSync } from "node:fs";
import http from "node:http";
import { text } from "node:stream/consumers";
import { expect, onTestFinished, test } from "vitest";
import { temporaryFolder } from "#/cloud/test-cloud";
import { deploymentGlobal, type DeploymentSettings } from "#/contracts/deployment";
import { scripts } from "../package.json";
import { joinPage } from "./start-app";

test("a start opens a window on a cloud of its own; the next one finds it, or takes over after a kill", async () => {
  const stranger = http.createServer((_, response) => response.end("{}")).on("error", () => {}); // there is one already
  stranger.listen(27400, "127.0.0.1");
  onTestFinished(() => void stranger.close());

  const folder = temporaryFolder();
  // The test runner sets NODE_ENV for itself, and the program must not inherit it.
  const { NODE_ENV: _test, ...environment } = process.env;
  const env = { ...environment, HOME: folder, USERPROFILE: folder };
  const [, ...command] = scripts.start.split(" ");
  const start = () => {
    const flags = [`--user-data-dir=${folder}`, "--remote-debugging-port=0", "--headless"];
    const program = spawn(process.execPath, [...command, ...flags], { env });
    onTestFinished(() => void program.kill());
    // Output and exit are caught from the beginning, as either may be over before the test comes
    // to await it.
    return { program, said: text(program.stdout), ended: once(program, "exit") };
  };

  const findPage = async () => {
    await expect.poll(() => joinPage(folder).then((page) => page.title())).toBe("ZAVIK AI");
    const page = await joinPage(folder);
    await page.getByRole("button", { name: "Login / Register" }).waitFor();
    return page;
  };

  const first = start();
  const page = await findPage();
  const { webAppURL } = (await page.evaluate(`globalThis.${deploymentGlobal}`)) as DeploymentSettings;

  // The ports of the stranger got no folder.
  expect(readdirSync(folder).filter((name) => name.startsWith(".zavik-ai-cloud"))).toHaveLength(1);

  const second = start();
  expect(await second.ended).toEqual([0, null]);
  expect(await second.said).toContain("The window is open already");

  first.program.kill("SIGKILL");
  await expect.poll(() => page.isClosed()).toBe(true);
  const third = start();
  await findPage();
  third.program.kill();
  expect(await third.ended).toEqual([0, null]);
  // The address was read during the first start. An error status would still give a Response, so
  // "gone" means that nothing answers there any more.
  await expect.poll(() => fetch(webAppURL).catch(() => "gone")).toBe("gone");
});
