/*
 * Looks for the program that Electron's own installer has put in its package, and runs that
 * installer where it is missing. A file under out/ remembers a failed attempt, and undefined tells
 * the caller to do without Electron.
 */
import { spawnSync } from "node:child_process";
import fs from "node:fs";
import path from "node:path";
import { readText } from "./read-text.mjs";
import { root } from "./root.mjs";

const folder = path.join(root, "node_modules/electron");
const failure = path.join(root, "out/electron-missing");

/**
 * Electron's program, which is fetched at the first start. Where that fails it isn't tried again: `npx install-electron`
 * does that.
 */
export function findElectron() {
  const found = installedElectron();
  const version = readText(path.join(folder, "package.json"));
  // The note of a failure holds the version that failed, so another version of the package is
  // fetched again.
  if (found || readText(failure) === version) return found;

  console.log("Fetching Electron…");
  const { status } = spawnSync(process.execPath, [path.join(folder, "install.js")], { stdio: "ignore" });
  if (status === 0) return installedElectron();
  console.log(
    "Electron can't be fetched, so Chromium shows the window. `npx install-electron` tries it again.",
  );
  fs.mkdirSync(path.dirname(failure), { recursive: true });
  fs.writeFileSync(failure, version);
  return undefined;
}

function installedElectron() {
  const name = readText(path.join(folder, "path.txt"));
  const program = path.join(folder, "dist", name);
  // With an empty name the path would be the folder dist itself, which may exist.
  return name && fs.existsSync(program) ? program : undefined;
}
