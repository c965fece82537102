// Every command begins here: `node scripts/run.mjs start` sees that the machine has what start.mjs needs, and runs it.
// Old versions of Node have to understand this file.
import fs from "fs";
import path from "path";
import { root } from "./root.mjs";

/**
 * The folder is tried only if Node fits, so one fault is told at a time.
 */
const fault = faultOfNode() || faultOfFolder();
if (fault) {
  console.error(fault);
  process.exit(1);
}
/**
 * Takes the command's name out, so that the command finds its own arguments from index 2 on.
 */
const [name] = process.argv.splice(2, 1);
/**
 * Imported only now, since static imports would load before the checks, and a command may need
 * packages that aren't installed yet.
 */
const { installPackages } = await import("./packages.mjs");
await installPackages();
await import(`./${name}.mjs`);

function faultOfNode() {
  const { engines } = JSON.parse(fs.readFileSync(path.join(root, "package.json"), "utf8"));
  const [major, minor] = process.version.slice(1).split(".").map(Number);
  const fits = engines.node.split(" || ").some((range) => {
    const [from, fromMinor] = range.match(/\d+/g).map(Number);
    // With ">=22.12.0", Node 22.11 fails while 22.12 and 24.0 fit. "^22.12.0" would refuse 24.0,
    // as a higher major version counts only after ">=".
    return major === from ? minor >= fromMinor : major > from && range.startsWith(">=");
  });
  if (fits) return "";
  return `This is Node ${process.version}, and ${engines.node} is needed. Please install the newest: https://nodejs.org`;
}

function faultOfFolder() {
  if (/[#?]/.test(root))
    return `The build can't read a path with "#" or "?". Please move the folder: ${root}`;
  try {
    fs.mkdirSync(path.join(root, "out"), { recursive: true });
    fs.accessSync(path.join(root, "out"), fs.constants.W_OK);
    return "";
  } catch (error) {
    return `Packages and builds have to be written here. Please copy the folder to a place of yours: ${error.message}`;
  }
}
