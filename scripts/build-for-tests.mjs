import { run } from "./packages.mjs";

/** Runs before the end-to-end tests. A process of its own builds what users get: a test run has another environment. */
export default function buildForTests() {
  const { NODE_ENV: _test, ...env } = process.env;
  run(process.execPath, ["scripts/build.mjs", "host", "pages"], { env });
}
