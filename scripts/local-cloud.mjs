import { spawn } from "node:child_process";
import fs from "node:fs";
import net from "node:net";
import path from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { root } from "./packages.mjs";

const port = 27400;
const keeperPort = port - 1;
const log = path.join(root, "out/cloud.log");

export const cloudArguments = [`--port=${port}`, `--web-pages=${path.join(root, "out/page")}`];

/**
 * Joins the local cloud, or starts it, and answers the file with its deployment settings. One that was started here ends
 * with the last process that joined it.
 */
export async function joinCloud() {
  const running = await readSettings();
  const cloud = running ? undefined : startCloud();
  const settings = running ?? (await whenReady(cloud));
  await holdOn();
  const file = path.join(root, "out/deployment.json");
  fs.writeFileSync(file, JSON.stringify(settings, null, 2));
  return file;
}

function startCloud() {
  const output = fs.openSync(log, "w");
  return spawn(process.execPath, [path.join(root, "scripts/keep-cloud.mjs"), ...cloudArguments], {
    detached: true, // others may still use it when we end
    windowsHide: true,
    env: { ...process.env, KEEPER_PORT: String(keeperPort) },
    stdio: ["ignore", output, output],
  });
}

async function whenReady(cloud) {
  while (cloud.exitCode === null) {
    const settings = await readSettings();
    if (settings) return settings;
    await sleep(20);
  }
  console.error(fs.readFileSync(log, "utf8"));
  return process.exit(1);
}

async function readSettings() {
  try {
    return await (await fetch(`http://127.0.0.1:${port}/`)).json();
  } catch {
    return undefined;
  }
}

/** One that was started by `npm run cloud` has no keeper, and runs until somebody ends it. */
function holdOn() {
  return new Promise((resolve) => {
    net.connect(keeperPort, "127.0.0.1").on("connect", resolve).on("error", resolve).unref();
  });
}
