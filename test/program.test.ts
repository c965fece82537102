/*
 * Starts the built program from `out/host` as a process of its own, twice with the same user data
 * folder, and watches how each process ends. The build has to be there beforehand. The first start
 * must be up, with its page joined through that folder, before the second is made.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { writeFileSync } from "node:fs";
import path from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { temporaryFolder } from "#/cloud/test-cloud";
import { startTestCloud } from "./open-app";
import { joinPage } from "./start-app";

test("the program can be joined from outside, hears of a second start, and ends when it is told to", async () => {
  const folder = temporaryFolder();
  const deployment = path.join(folder, "deployment.json");
  writeFileSync(deployment, JSON.stringify((await startTestCloud()).settings));
  const flags = [`--deployment=${deployment}`, `--user-data-dir=${folder}`, "--headless"];
  const start = () => {
    const program = spawn("node", ["out/host/main-chromium.mjs", ...flags, "--remote-debugging-port=0"]);
    // Whatever a failed check leaves running is ended here.
    onTestFinished(() => void program.kill("SIGKILL"));
    // Listening starts together with the process, so an early exit isn't missed. It resolves to
    // exit code and signal: [0, null] is an orderly end, while a process killed by the signal
    // would give [null, "SIGTERM"].
    return { program, ended: once(program, "exit") };
  };

  const first = start();
  await expect
    .poll(() => joinPage(folder).then((page) => page.title()), { timeout: 20_000 })
    .toBe("ZAVIK AI");
  expect(await start().ended).toEqual([0, null]);
  first.program.kill("SIGTERM");
  expect(await first.ended).toEqual([0, null]);
});
