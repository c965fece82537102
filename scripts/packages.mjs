// Runs before anything is installed.
import { fork } from "node:child_process";
import { once } from "node:events";
import fs from "node:fs";
import path from "node:path";
import { Readable } from "node:stream";
import { text } from "node:stream/consumers";
import { alone } from "./alone.mjs";
import { explainFailure } from "./npm-failure.mjs";
import { root } from "./root.mjs";

const folder = path.join(root, "node_modules");
/** Is there while packages are being installed, and after an installation that was broken off. */
const unfinished = path.join(folder, ".unfinished");

/** Installs the packages that package-lock.json names, if one is missing or has another version. */
export async function installPackages() {
  if (!havePackages()) await alone(install);
}

async function install() {
  if (havePackages()) return; // another process was quicker
  console.log("Installing packages…");
  // What was being written may be half there, which npm doesn't notice.
  if (fs.existsSync(unfinished)) fs.rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
  fs.mkdirSync(folder, { recursive: true });
  fs.writeFileSync(unfinished, "");
  // Unlike `npm ci` this keeps what is there already; neither writes the lock file.
  const quiet = ["--no-audit", "--no-fund", "--loglevel=error", "--json"];
  const npm = startNpm("install", "--no-save", "--include=dev", ...quiet);
  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"]) process.once(signal, () => npm.kill("SIGKILL"));
  const [output, [code, signal]] = await Promise.all([
    text(npm.stdout ?? Readable.from([])),
    once(npm, "exit"),
  ]);
  if (signal) process.exit(1);
  // npm clears up after a failure, unless it takes it for a success, as on a full disk.
  if (code !== 0 || areComplete()) fs.rmSync(unfinished);
  if (code === 0 && areComplete()) return;
  console.error(`The packages are not complete. ${explainFailure(output)}`);
  process.exit(1);
}

/** Starts npm in such a way that it ends with us: one that goes on would spoil what the next start installs. */
function startNpm(...args) {
  const program = process.env.npm_execpath ?? "";
  if (!program.endsWith("npm-cli.js")) {
    console.error("Please run `npm install` first.");
    process.exit(1);
  }
  const endWithUs =
    "process.on('disconnect', () => process.kill(process.pid, 'SIGKILL')); process.channel.unref()";
  const execArgv = ["--import", `data:text/javascript,${encodeURIComponent(endWithUs)}`];
  return fork(program, args, { cwd: root, execArgv, stdio: ["inherit", "pipe", "inherit", "ipc"] });
}

function havePackages() {
  return !fs.existsSync(unfinished) && areComplete();
}

function areComplete() {
  const packagesOf = (file) => JSON.parse(fs.readFileSync(path.join(root, file), "utf8")).packages;
  try {
    const installed = packagesOf("node_modules/.package-lock.json");
    return Object.entries(packagesOf("package-lock.json")).every(
      ([name, { version, optional }]) => name === "" || optional || installed[name]?.version === version,
    );
  } catch {
    return false;
  }
}
