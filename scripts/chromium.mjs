import { spawnSync } from "node:child_process";
import fs from "node:fs";
import path from "node:path";
import { run } from "./packages.mjs";
import { readText } from "./read-text.mjs";

const names = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable", "chrome"];
const fonts = ["fonts-noto-cjk", "fonts-noto-color-emoji"];

/** The program of an installed Chromium, Chrome or Edge; the variable CHROMIUM names another. */
export function findChromium() {
  const { CHROMIUM, PATH = "", ProgramFiles, LOCALAPPDATA } = process.env;
  const windowsPrograms = ["Google/Chrome/Application/chrome.exe", "Microsoft/Edge/Application/msedge.exe"];
  const places = [
    CHROMIUM,
    ...PATH.split(path.delimiter).flatMap((folder) => names.map((name) => path.join(folder, name))),
    "/Applications/Google Chrome.app/Contents/MacOS/Google Chrome",
    "/Applications/Chromium.app/Contents/MacOS/Chromium",
    ...[ProgramFiles, process.env["ProgramFiles(x86)"], LOCALAPPDATA].flatMap((folder) =>
      folder ? windowsPrograms.map((program) => path.join(folder, program)) : [],
    ),
  ];
  return places.find((place) => place && fs.existsSync(place));
}

/** Finds Chromium, or installs it with the fonts that pages need where we may do so, or ends with what to install. */
export function needChromium() {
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
  const quiet = { env, stdio: ["ignore", "ignore", "inherit"] };
  run("apt-get", ["update", "-qq"], quiet);
  run("apt-get", ["install", "-y", "-qq", "--no-install-recommends", ...packages], quiet);
}

const isInstalled = (name) =>
  spawnSync("dpkg-query", ["-W", "-f=${db:Status-Status}", name], { encoding: "utf8" }).stdout ===
  "installed";
