import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { createRequire } from "node:module";
import path from "node:path";
import { text } from "node:stream/consumers";
import { extractAll } from "@electron/asar";
import { NtExecutable, NtExecutableResource, Resource } from "resedit";
import { expect, onTestFinished, test } from "vitest";
import { deploymentSettings } from "#/cloud/addresses";
import { temporaryFolder } from "#/cloud/test-cloud";
import { createStrictElectron } from "#/host/shell/strict-electron";
import { dependencies, scripts } from "../package.json";

/**
 * JSON.stringify drops keys that are undefined, so the deployment file is written without
 * telemetry.
 */
const settings = { ...deploymentSettings(() => 9), telemetry: undefined };

test("the program is packed for each processor, and starts", async () => {
  const folder = temporaryFolder();
  const flags = [`--electron=${makeElectron(folder)}`, `--output=${folder}`, "--unsigned"];
  const { said, code } = await packProgram(folder, settings, flags);
  expect(code, said).toBe(0);

  for (const program of ["win32/x64/win-unpacked", "win32/arm64/win-arm64-unpacked"]) {
    const place = path.join(folder, program);
    const licences = readFileSync(path.join(place, "LICENSES.txt"), "utf8");
    const packages = ["react", "cytoscape", "@preact/signals-core", "posthog-node", "@iconify-json/lucide"];
    // The filter keeps the packages that are missing, so a failure names them. The line break
    // before and the space after match a whole name at the start of a line: "react-dom 1" doesn't
    // count as "react".
    expect(packages.filter((name) => !licences.includes(`\n${name} `))).toEqual([]);

    const { BrowserWindow, callsOf } = await start(place);
    await expect.poll(() => BrowserWindow.getAllWindows()[0]?.url).toBe("app://zavik-ai/");
    // The first recorded call holds the scheme and its handler. Calling that handler directly gets
    // the page without a browser.
    const [[, answer]] = callsOf("protocol.handle") as [[string, (request: object) => Promise<Response>]];
    const page = await answer({ url: "app://zavik-ai/" });
    expect(await page.text()).toContain("<title>ZAVIK AI</title>");
  }

  // As somebody may have changed it.
  const place = path.join(folder, "win32/x64/win-unpacked");
  // This replaces the settings within the packed program, so it must come after the runs above
  // that expect it to start.
  writeFileSync(
    path.join(place, "resources/deployment.json"),
    JSON.stringify({ ...settings, webAppURL: "" }),
  );
  const { callsOf } = await start(place);
  await expect
    .poll(() => callsOf("showErrorBox"))
    .toMatchObject([[{}, expect.stringContaining("webAppURL")]]);
});

/**
 * The first case leaves out this key and empties releaseURL. Its expected reason lists both, so a
 * missing value and an empty one are reported alike, and together.
 */
const { apiURL: _missing, ...incomplete } = settings.endpoints.PROD;

/** The bundler has native parts, which are loaded before. */
const playMac = `import "${import.meta.resolve("vite")}"; Object.defineProperty(process, "platform", { value: "darwin" });`;

// A row gives just what differs from a packing that works: without a file it gets the full
// settings, and without flags "--unsigned". The row for Macs needs its empty list, because leaving
// it out would bring "--unsigned" back.
test.each([
  {
    fault: "an incomplete deployment file",
    file: { ...settings, endpoints: { ...settings.endpoints, PROD: incomplete }, releaseURL: "" },
    reason: "lacks endpoints.PROD.apiURL, releaseURL.",
  },
  {
    fault: "a place that can't fetch Electron",
    environment: { ELECTRON_MIRROR: "http://127.0.0.1:9/", ELECTRON_DOWNLOAD_CACHE_MODE: "3" }, // past the cache
    reason: "can't be fetched: connect ECONNREFUSED 127.0.0.1:9.",
  },
  {
    fault: "a signed program for Macs that Apple shall not see",
    flags: [],
    environment: {
      NODE_OPTIONS: `--import=data:text/javascript,${encodeURIComponent(playMac)}`,
      ...{ APPLE_API_KEY: "", APPLE_ID: "", APPLE_KEYCHAIN_PROFILE: "" },
    },
    reason: "a signed program that Apple hasn't notarized",
  },
])(
  "packing ends with the reason for $fault",
  async ({ file = settings, flags = ["--unsigned"], environment, reason }) => {
    const folder = temporaryFolder();
    const { said, code } = await packProgram(folder, file, [`--output=${folder}`, ...flags], environment);
    // Comparing the three values at once shows all of them when one is wrong. The indented "at" is
    // how a line of a stack trace begins.
    expect([code, said.includes(reason), said.includes("    at ")], said).toEqual([1, true, false]);
  },
);

async function packProgram(folder: string, file: object, flags: readonly string[], environment = {}) {
  const deployment = path.join(folder, "deployment.json");
  writeFileSync(deployment, JSON.stringify(file));
  // The first word of the script is dropped, since process.execPath takes its place. The split
  // knows no quotes, so no argument in that script may contain a space.
  const [, ...command] = scripts.package.split(" ");
  const env = { ...process.env, ...environment };
  const program = spawn(process.execPath, [...command, `--deployment=${deployment}`, ...flags], { env });
  // Both streams are read while the process runs: a pipe that nobody empties fills up and would
  // block the child. Listening for the exit from the start also means that it can't be missed.
  const [output, errors, [code]] = await Promise.all([
    text(program.stdout),
    text(program.stderr),
    once(program, "exit"),
  ]);
  return { said: output + errors, code: code as number };
}

/** A folder with what the packer needs of Electron for Windows: a program that has a version, and its fuses. */
function makeElectron(folder: string): string {
  const program = NtExecutable.createEmpty();
  const resource = NtExecutableResource.from(program, true);
  const version = Resource.VersionInfo.createEmpty();
  const language = { lang: 1033, codepage: 1200 };
  version.setStringValues(language, { ProductName: "Electron" });
  version.outputToResourceEntries(resource.entries);
  const fuses = new TextEncoder().encode("dL7pKGdnNz796PbbjQWNKmHXBZaB9tsX\u0001\u000800000000");
  resource.entries.push({ type: "FUSES", id: 1, ...language, bin: fuses.buffer });
  // This writes the collected entries into the program, so the version and the fuses have to be
  // added before it, and generate has to come after.
  resource.outputResource(program);

  const electron = path.join(folder, "electron");
  mkdirSync(electron);
  writeFileSync(path.join(electron, "electron.exe"), new Uint8Array(program.generate()));
  return electron;
}

/** Runs the packed program's own code, over an Electron that only notes what it is told. */
async function start(place: string) {
  const { module, calls } = createStrictElectron("win32", temporaryFolder());
  const resources = path.join(place, "resources");
  // Node caches modules by their path, so the main module runs afresh in a later start only from a
  // folder of its own.
  const files = temporaryFolder();
  extractAll(path.join(resources, "app.asar"), files);
  expect(JSON.parse(readFileSync(path.join(files, "package.json"), "utf8"))).toMatchObject({
    productName: "Zavik AI", // a change would sign everybody out
  });
  // Requiring from the unpacked package.json makes names resolve in the packed node_modules, not
  // in those of the repository.
  const load = createRequire(path.join(files, "package.json"));
  const electron = path.join(files, "node_modules/electron");
  mkdirSync(electron);
  // The names are written out because a module's exports must be known before it runs. With app
  // and BrowserWindow, the line would read: export const { app, BrowserWindow } =
  // globalThis.electron. It reads the global as it loads, so the global must be set before the
  // program is.
  writeFileSync(
    path.join(electron, "index.mjs"),
    `export const { ${Object.keys(module).join(", ")} } = globalThis.electron;`,
  );
  writeFileSync(path.join(electron, "package.json"), JSON.stringify({ exports: "./index.mjs" }));

  // process.platform is read-only, so it is redefined instead of assigned. That must happen before
  // the program loads, since modules may look at it right then.
  const { platform } = process;
  Object.defineProperty(process, "platform", { value: "win32" });
  Object.assign(process, { resourcesPath: resources, getSystemVersion: () => "10.0" });
  Object.assign(globalThis, { electron: module });
  onTestFinished(() => {
    module.app.quit();
    Object.defineProperty(process, "platform", { value: platform });
  });
  // Each dependency is loaded by itself, so one that was left out of the archive throws here under
  // its own name.
  for (const name of Object.keys(dependencies)) load(name);
  load("./out/host/main-electron.mjs");
  const callsOf = (name: string) => calls.filter(([own]) => own === name).map(([, ...values]) => values);
  return { ...module, callsOf };
}
