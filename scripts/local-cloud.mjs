import { spawn } from "node:child_process";
import { once } from "node:events";
import fs from "node:fs";
import http from "node:http";
import os from "node:os";
import path from "node:path";
import { readText } from "./read-text.mjs";
import { root } from "./root.mjs";

const firstPort = 27400;
/** With this code the cloud ends when its ports are taken. */
const portsTaken = 2;

/**
 * Joins the cloud of this checkout and build, or starts it, and answers the file with its deployment settings. One that
 * was started here ends with the last process that uses it. Where somebody else has the ports, it takes the next ones.
 */
export async function joinCloud() {
  for (let port = firstPort; ; port += 100) {
    // When the ports are taken, another start may have been quicker than ours.
    const settings = (await joinRunning(port)) ?? (await startCloud(port)) ?? (await joinRunning(port));
    if (!settings) continue;
    const file = path.join(root, `out/deployment-${port}.json`);
    const text = JSON.stringify(settings, null, 2);
    if (readText(file) !== text) fs.writeFileSync(file, text);
    if (port !== firstPort) console.log(`Another program has the usual ports, so the cloud is at ${port}.`);
    return file;
  }
}

/** Each port has a folder of its own, so that no two clouds write to the same. */
export function cloudArguments(port = firstPort) {
  const folder = path.join(os.homedir(), port === firstPort ? ".zavik-ai-cloud" : `.zavik-ai-cloud-${port}`);
  return [
    `--port=${port}`,
    `--folder=${folder}`,
    `--web-pages=${path.join(root, "out/page")}`,
    `--identity=${identity()}`,
  ];
}

/** Changes with the checkout, with every build of the cloud, and with the user. */
function identity() {
  return encodeURIComponent([root, readText(path.join(root, "out/cloud.built")), os.homedir()].join(" "));
}

/** Answers the settings of a cloud that is ours. It stays for as long as we leave the request open. */
async function joinRunning(port) {
  const request = http.get({ host: "127.0.0.1", port, path: "/lease" });
  const silence = setTimeout(() => request.destroy(), 5000); // a stranger that speaks another language
  try {
    const [{ headers }] = await once(request, "response");
    if (headers["x-cloud-identity"] === identity())
      return await (await fetch(`http://127.0.0.1:${port}/`)).json();
  } catch {
    // nobody is there, or no longer
  } finally {
    clearTimeout(silence);
  }
  request.on("error", () => {}).destroy();
  return undefined;
}

/** Answers nothing when its ports are taken. */
async function startCloud(port) {
  const log = path.join(root, `out/cloud-${port}.log`);
  const output = fs.openSync(log, "w");
  const cloud = spawn(process.execPath, [path.join(root, "out/cloud/main.mjs"), ...cloudArguments(port)], {
    detached: true, // others may still use it when we end
    windowsHide: true,
    stdio: ["ignore", output, output, "ipc"],
  });
  fs.closeSync(output);
  const [outcome] = await Promise.race([once(cloud, "message"), once(cloud, "exit")]);
  if (typeof outcome === "object" && outcome) return outcome;
  if (outcome === portsTaken) return undefined;
  console.error(fs.readFileSync(log, "utf8"));
  return process.exit(1);
}
