import fs from "node:fs";
import os from "node:os";
import path from "node:path";
import { parseArgs } from "node:util";
import type { DeploymentSettings } from "#/contracts/deployment";

interface StartOptions {
  readonly settings: DeploymentSettings;
  readonly userDataPath: string | undefined;
  readonly debuggingPort: number | undefined;
  readonly headless: boolean;
  /** Set while the pages are developed: their development server's port on this machine. */
  readonly developmentPort: number | undefined;
}

/** Of a program that runs from a checkout: an installed one may run beside it, and encrypts the cookies of its own. */
export const checkoutProfile = path.join(os.homedir(), ".zavik-ai");

/** Reads the command line and the environment. Whatever else is among the arguments belongs to the system's own links. */
export function readStartOptions(
  argv: readonly string[],
  settingsFile: string,
  env: NodeJS.ProcessEnv = process.env,
): StartOptions {
  const { values } = parseArgs({
    args: argv.slice(1),
    strict: false,
    options: {
      deployment: { type: "string" },
      "user-data-dir": { type: "string" },
      "remote-debugging-port": { type: "string" },
      headless: { type: "boolean" },
    },
  });
  const text = (name: string) => (typeof values[name] === "string" ? values[name] : undefined);
  const port = text("remote-debugging-port");
  const server = env["DEV_SERVER_URL"];
  return {
    settings: JSON.parse(fs.readFileSync(text("deployment") ?? settingsFile, "utf8")) as DeploymentSettings,
    userDataPath: text("user-data-dir") && path.resolve(text("user-data-dir")!),
    debuggingPort: port === undefined ? undefined : Number(port),
    headless: values["headless"] === true,
    developmentPort: server ? Number(new URL(server).port) : undefined,
  };
}
