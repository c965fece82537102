import { spawnSync } from "node:child_process";

/** Runs before the end-to-end tests. A process of its own builds what users get: a test run has another environment. */
export default function buildForTests() {
  const { NODE_ENV: _test, ...env } = process.env;
  const args = ["scripts/build.mjs", "host", "pages", "cloud"];
  const { status } = spawnSync(process.execPath, args, { env, stdio: "inherit" });
  if (status !== 0) throw new Error("The build failed");
}
