/*
 * Checks that a command started without installed packages ends with a readable reason when npm
 * fails. Each case copies the scripts and package files into a temporary folder and puts a small
 * program in npm's place, which prints a given report and ends with a given status. Then run.mjs
 * is started there, and its error text and exit status are compared.
 */
import { spawnSync } from "node:child_process";
import fs from "node:fs";
import path from "node:path";
import { expect, test } from "vitest";
import { temporaryFolder } from "#/cloud/test-cloud";

const says = (code: string) => JSON.stringify({ error: { code, summary: `what npm says of ${code}` } });

test.each([
  {
    what: "without a network",
    output: says("ENOTFOUND"),
    status: 1,
    reason: /of ENOTFOUND\nThis needs a network/,
  },
  {
    what: "in its own way",
    output: says("ENOTEMPTY"),
    status: 1,
    reason: /of ENOTEMPTY\nPlease start again/,
  },
  { what: "and takes it for a success", output: "{}", status: 0, reason: /complete\. Please start again/ },
])("when npm fails $what, a command ends with the reason", ({ output, status, reason }) => {
  const folder = temporaryFolder();
  fs.cpSync("scripts", path.join(folder, "scripts"), { recursive: true });
  fs.copyFileSync("package.json", path.join(folder, "package.json"));
  fs.copyFileSync("package-lock.json", path.join(folder, "package-lock.json"));
  // startNpm() takes npm_execpath only if it ends with "npm-cli.js", so the name matters.
  const npm = path.join(folder, "npm-cli.js");
  fs.writeFileSync(npm, `console.log(${JSON.stringify(output)}); process.exitCode = ${status};`);

  const env = { ...process.env, npm_execpath: npm, npm_config_cache: folder };
  const command = spawnSync(process.execPath, ["scripts/run.mjs", "start"], {
    cwd: folder,
    env,
    encoding: "utf8",
  });
  expect(command.stderr).toMatch(reason);
  // Also 1 where npm ended with 0: no node_modules/.package-lock.json was written, so
  // areComplete() is false.
  expect(command.status).toBe(1);
});
