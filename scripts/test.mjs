// `npm test`: installs what is missing and runs every test, or those whose file names contain the given texts.
import { spawnSync } from "node:child_process";
import fs from "node:fs";
import path from "node:path";
import { needChromium } from "./chromium.mjs";
import { root } from "./root.mjs";

const env = { ...process.env, CHROMIUM: needChromium() };
const report = path.join(root, `out/tests-${process.pid}.json`);
const reporters = ["--reporter=default", "--reporter=json", `--outputFile.json=${report}`];
const vitest = path.join(root, "node_modules/vitest/vitest.mjs");
const args = [vitest, "run", ...reporters, ...process.argv.slice(2)];
const { status } = spawnSync(process.execPath, args, { cwd: root, env, stdio: "inherit" });
if (!fs.existsSync(report)) process.exit(status || 1);

const { numPassedTests, testResults } = JSON.parse(fs.readFileSync(report, "utf8"));
fs.rmSync(report);
// A file that can't be loaded fails without any test of its own.
const failures = testResults.flatMap(({ status: outcome, assertionResults }) => {
  const failed = assertionResults.filter((result) => result.status === "failed");
  return outcome === "failed" && failed.length === 0 ? [undefined] : failed;
});
for (const { name, assertionResults } of testResults) {
  for (const { status: outcome, fullName, failureMessages } of assertionResults) {
    if (outcome !== "passed" || failureMessages.length === 0) continue;
    const [reason] = failureMessages[0].split("\n");
    console.log(`Passed at the second try only: ${path.relative(root, name)} > ${fullName} (${reason})`);
  }
}
console.log(`${numPassedTests} passed, ${failures.length} failed`);
process.exit(status ?? 1);
