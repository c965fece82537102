// Builds what has changed since the last time, into out/: `node scripts/build.mjs host pages`.
import { spawnSync } from "node:child_process";
import crypto from "node:crypto";
import fs from "node:fs";
import path from "node:path";
import { parseArgs } from "node:util";
import { alone } from "./alone.mjs";
import { licenceList, notePackages } from "./licences.mjs";
import { root } from "./root.mjs";

const shared = ["package-lock.json", "scripts/build.mjs", "base", "channel", "contracts", "texts"];
const parts = {
  host: { sources: [...shared, "host", "bridge"], build: buildHost },
  cloud: { sources: [...shared, "cloud"], build: buildCloud },
  pages: { sources: [...shared, "vite.config.ts", "pages"], build: buildPages },
  "test-pages": { sources: [...shared, "vite.config.ts", "pages", "test/pages"], build: buildTestPages },
};

/** Builds the named parts in a process of its own: what it needs of memory and settings stays there. */
export function build(...names) {
  const { NODE_ENV: _ofTests, ...env } = process.env;
  const { status } = spawnSync(process.execPath, [import.meta.filename, ...names], { env, stdio: "inherit" });
  if (status !== 0) process.exit(status ?? 1);
}

/**
 * Builds what a release carries into a folder of its own, with the licences of others: windows may be open on out/, where
 * earlier builds have left files, too.
 */
export function buildRelease(folder) {
  build(`--release=${folder}`, "host", "pages");
}

/** The packages that the bundles take something from. */
const packages = new Set();

async function buildPart(name, { sources, build }, folder) {
  const stamp = path.join(root, folder, `${name}.built`);
  // Taken before the build, so that what changes meanwhile is built the next time.
  const state = stateOf(sources);
  if (fs.existsSync(stamp) && fs.readFileSync(stamp, "utf8") === state) return;
  const start = performance.now();
  await build(folder);
  fs.writeFileSync(stamp, state);
  console.log(`Built the ${name} in ${((performance.now() - start) / 1000).toFixed(1)} s`);
}

/** Changes with every file that is added, removed, renamed or written. */
function stateOf(sources) {
  const hash = crypto.createHash("sha256").update(process.env.KESH_BACKEND_ENV ?? "");
  const add = (name) => {
    const file = path.join(root, name);
    const { mtimeMs, size } = fs.statSync(file);
    hash.update(`${name} ${mtimeMs} ${size}\n`);
  };
  for (const source of sources) {
    if (!fs.statSync(path.join(root, source)).isDirectory()) add(source);
    else {
      for (const entry of fs.readdirSync(path.join(root, source), { recursive: true, withFileTypes: true })) {
        if (entry.isFile() && !/\.test\.tsx?$/.test(entry.name)) {
          add(path.relative(root, path.join(entry.parentPath, entry.name)));
        }
      }
    }
  }
  return hash.digest("hex");
}

const { dependencies } = JSON.parse(fs.readFileSync(path.join(root, "package.json"), "utf8"));
/** @satisfies {import("rolldown").InputOptions} */
const bundle = {
  cwd: root,
  resolve: { alias: { "#": root } },
  plugins: [notePackages(packages)],
  logLevel: "warn",
};
/** Packages that the finished application carries as they are. */
const external = ["electron", ...Object.keys(dependencies)];

/** @returns {import("rolldown").OutputOptions} */
const moduleOutput = (dir) => ({
  dir,
  format: "esm",
  entryFileNames: "[name].mjs",
  chunkFileNames: "[name].mjs",
  sourcemap: true,
});

async function buildHost(folder) {
  const { build: bundleAll } = await import("rolldown");
  const { stdout: commit } = spawnSync("git", ["rev-parse", "HEAD"], { cwd: root, encoding: "utf8" });
  await bundleAll([
    {
      ...bundle,
      platform: "node",
      external,
      transform: { define: { __APP_COMMIT__: JSON.stringify(commit?.trim() || "unknown") } },
      input: { "main-electron": "host/main-electron.ts", "main-chromium": "host/main-chromium.ts" },
      output: moduleOutput(`${folder}/host`),
    },
    {
      ...bundle,
      platform: "node",
      external,
      input: "bridge/electron.ts",
      output: { file: `${folder}/host/bridge-electron.cjs`, format: "cjs" }, // as a sandboxed preload script must be
    },
    {
      ...bundle,
      platform: "node",
      external,
      input: "bridge/electron-documents.ts",
      output: { file: `${folder}/host/documents-electron.cjs`, format: "cjs" },
    },
    {
      ...bundle,
      platform: "browser",
      input: "bridge/chromium.ts",
      output: { file: `${folder}/host/bridge-chromium.js`, format: "iife" },
    },
  ]);
}

async function buildCloud(folder) {
  const { build: bundleAll } = await import("rolldown");
  await bundleAll({
    ...bundle,
    platform: "node",
    input: { main: "cloud/main.ts" },
    output: moduleOutput(`${folder}/cloud`),
  });
}

/** Measurements change often and build in a moment, so each run builds them. */
export async function buildBenches(names) {
  const { build: bundleAll } = await import("rolldown");
  await bundleAll({
    ...bundle,
    platform: "node",
    external: (id) => /^[^.#/]/.test(id) && !path.isAbsolute(id), // every package
    input: Object.fromEntries(names.map((name) => [path.parse(name).name, `./bench/${name}`])),
    output: moduleOutput("out/bench"),
  });
}

async function buildPages(folder) {
  const { build: buildAll } = await import("vite");
  const plugins = [notePackages(packages)];
  await buildAll({
    configFile: path.join(root, "vite.config.ts"),
    logLevel: "warn",
    plugins,
    worker: { plugins: () => plugins },
    build: { outDir: path.join(root, folder, "page") },
  });
  removeOldAssets(path.join(root, folder, "page"));
}

async function buildTestPages() {
  const { build: buildAll } = await import("vite");
  await buildAll({
    configFile: path.join(root, "vite.config.ts"),
    root: path.join(root, "test/pages"),
    logLevel: "warn",
    build: { outDir: path.join(root, "out/test-pages"), emptyOutDir: true },
  });
}

/** A window that is still open may load a chunk of the former build; one from yesterday hardly will. */
function removeOldAssets(folder) {
  // By the clock of the disk, which may not be ours.
  const yesterday = fs.statSync(path.join(folder, "index.html")).mtimeMs - 24 * 60 * 60 * 1000;
  for (const entry of fs.readdirSync(folder, { recursive: true, withFileTypes: true })) {
    const file = path.join(entry.parentPath, entry.name);
    if (entry.isFile() && fs.statSync(file).mtimeMs < yesterday) fs.rmSync(file);
  }
}

if (process.argv[1] === import.meta.filename) {
  const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: { release: { type: "string" } },
  });
  const folder = values.release ?? "out";
  await alone(() => Promise.all(positionals.map((name) => buildPart(name, parts[name], folder))));
  if (values.release) fs.writeFileSync(path.join(root, folder, "LICENSES.txt"), licenceList(packages));
}
