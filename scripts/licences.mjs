// The licences of what others wrote and a release carries.
import fs from "node:fs";
import path from "node:path";
import { root } from "./root.mjs";

/** Their makers have bundled these with the packages that they need, of which our own build then sees nothing. */
const bundledBefore = ["node_modules/ali-oss", "node_modules/mermaid"];

/** Lets a bundler note the folder of every package that it takes something from. */
export function notePackages(folders) {
  return {
    name: "note-packages",
    buildEnd() {
      for (const id of this.getModuleIds()) {
        const [folder] = /[^\0]*\/node_modules\/(@[^/]+\/)?[^/?]+/.exec(id.replaceAll("\\", "/")) ?? [];
        if (folder) folders.add(folder);
      }
    },
  };
}

/** The text for the folder of the program, which holds these packages, those that it carries whole, and icons. */
export function licenceList(folders) {
  const { packages } = readJson(path.join(root, "package-lock.json"));
  const carried = Object.keys(packages).filter((name) => name && !packages[name].dev);
  const icons = Object.keys(packages[""].devDependencies)
    .filter((name) => name.startsWith("@iconify-json/"))
    .map((name) => `node_modules/${name}`);
  const others = [...carried, ...icons, ...withDependencies(bundledBefore, packages)];
  const entries = [...folders, ...others.map((name) => path.join(root, name))].map(licenceOf);
  return [
    "Zavik AI carries work of others under these licences. NOTICE.md has the icons that ask to be named.\n",
    ...[...new Set(entries)].sort((a, b) => a.localeCompare(b, "en")),
  ].join(`\n${"=".repeat(80)}\n`);
}

/** Follows the dependencies through the lock file, which names each package by its folder. */
function withDependencies(names, packages) {
  const found = new Set(names);
  for (const name of found) {
    for (const dependency of Object.keys(packages[name].dependencies ?? {})) {
      if (!dependency.startsWith("@types/")) found.add(installedFor(name, dependency, packages));
    }
  }
  return found;
}

/** The nearest folder in which Node finds a dependency. */
function installedFor(name, dependency, packages) {
  const folder = path.posix.join(name, "node_modules", dependency);
  return folder in packages
    ? folder
    : installedFor(name.slice(0, name.lastIndexOf("node_modules/")), dependency, packages);
}

function licenceOf(folder) {
  const { name, version, license, repository } = readJson(path.join(folder, "package.json"));
  const texts = fs
    .readdirSync(folder)
    .filter((file) => /^(licen[cs]e|copying|notice)/i.test(file))
    .map((file) => fs.readFileSync(path.join(folder, file), "utf8").trim());
  const title = [name, version, license && `(${license})`].filter(Boolean).join(" ");
  return `${title}\n\n${texts.join("\n\n") || aboutIcons(folder) || (repository?.url ?? repository)}\n`;
}

/** Sets of icons come without the text of their licence, but say where it is. */
function aboutIcons(folder) {
  const file = path.join(folder, "info.json");
  if (!fs.existsSync(file)) return "";
  const { author, license } = readJson(file);
  return [`${author.name}, ${author.url}`, license.url].filter(Boolean).join("\n");
}

const readJson = (file) => JSON.parse(fs.readFileSync(file, "utf8"));
