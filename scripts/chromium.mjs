/*
 * Answers the path of a Chromium-family browser, or ends the process where there is none. The
 * search runs anew at each step, because an installation in between can change its result.
 * Installing and looking for fonts happen only for root on Debian; elsewhere the search alone
 * decides.
 */
import { spawnSync } from "node:child_process";
import fs from "node:fs";
import path from "node:path";
import { readText } from "./read-text.mjs";

const names = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable", "chrome"];
const fonts = ["fonts-noto-cjk", "fonts-noto-color-emoji"];

/** The program of an installed Chromium, Chrome or Edge; the variable CHROMIUM names another, or its command. */
function findChromium() {
  const { CHROMIUM, PATH = "", ProgramFiles, LOCALAPPDATA } = process.env;
  const commands = (...known) =>
    PATH.split(path.delimiter).flatMap((folder) => known.map((name) => path.join(folder, name)));
  // A name in CHROMIUM is tried as a path, then as a command in each folder of PATH. The usual
  // places are left out, so a wrong name gives undefined and not another browser.
  if (CHROMIUM) return [CHROMIUM, ...commands(CHROMIUM)].find(isFile);
  const windowsPrograms = ["Google/Chrome/Application/chrome.exe", "Microsoft/Edge/Application/msedge.exe"];
  // The first hit wins: an earlier folder of PATH goes before an earlier name, and PATH before the
  // fixed places.
  const places = [
    ...commands(...names),
    "/Applications/Google Chrome.app/Contents/MacOS/Google Chrome",
    "/Applications/Chromium.app/Contents/MacOS/Chromium",
    ...[ProgramFiles, process.env["ProgramFiles(x86)"], LOCALAPPDATA].flatMap((folder) =>
      folder ? windowsPrograms.map((program) => path.join(folder, program)) : [],
    ),
  ];
  return places.find(isFile);
}

/**
 * statSync throws for a missing file, so existsSync has to come first.
 */
const isFile = (place) => fs.existsSync(place) && fs.statSync(place).isFile();

/**
 * Finds Chromium, or installs it where we may do so, or ends with what to install. Fonts come along where they are
 * missing; without a network the pages do without.
 */
export function needChromium() {
  const { CHROMIUM } = process.env;
  if (CHROMIUM && !findChromium()) {
    console.error(`The variable CHROMIUM names no program: ${CHROMIUM}. Please correct it, or leave it out.`);
    process.exit(1);
  }
  // Windows has no getuid, so the comparison is false there. The pattern needs the whole line, so
  // ID=ubuntu doesn't match.
  const canInstall = process.getuid?.() === 0 && /^ID=debian$/m.test(readText("/etc/os-release"));
  if (canInstall) {
    const packages = [...(findChromium() ? [] : ["chromium"]), ...fonts.filter((name) => !isInstalled(name))];
    if (packages.length > 0) installFromDebian(packages);
  }
  const program = findChromium();
  if (program) return program;
  console.error("Please install Chrome or Chromium, or name its program in the variable CHROMIUM.");
  return process.exit(1);
}

function installFromDebian(packages) {
  console.log(`Installing ${packages.join(", ")}…`);
  const env = { ...process.env, DEBIAN_FRONTEND: "noninteractive", DEBCONF_NOWARNINGS: "yes" };
  /** @type {import("node:child_process").SpawnSyncOptions} */
  const quiet = { env, stdio: ["ignore", "ignore", "inherit"] };
  const install = ["install", "-y", "-qq", "--no-install-recommends", ...packages];
  // `every` stops at the first failure, so nothing is installed after a failed update.
  const succeeded = [["update", "-qq"], install].every(
    (args) => spawnSync("apt-get", args, quiet).status === 0,
  );
  if (!succeeded) console.error(`They can't be installed now: apt-get ${install.join(" ")}`);
}

/**
 * Packages that were removed but left their settings still have a status, so the word itself is
 * compared.
 */
const isInstalled = (name) =>
  spawnSync("dpkg-query", ["-W", "-f=${db:Status-Status}", name], { encoding: "utf8" }).stdout ===
  "installed";
