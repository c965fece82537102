// `npm run package`: the installers, each with the feed that tells older versions of it.
import fs from "node:fs";
import path from "node:path";
import { parseArgs } from "node:util";
import { runnerImport } from "vite";
import { buildRelease } from "./build.mjs";
import { packProgram } from "./pack-program.mjs";
import { root } from "./root.mjs";

const { values } = parseArgs({
  options: {
    deployment: { type: "string", default: "deployment.json" },
    unsigned: { type: "boolean", default: false },
    // An unpacked Electron for Windows to try the packing with: its programs stay in folders, without installers.
    electron: { type: "string" },
    output: { type: "string", default: "out/release" },
  },
});
const { unsigned } = values;
const deployment = path.resolve(values.deployment);
const electron = values.electron && path.resolve(values.electron);
const output = path.resolve(values.output);
const isMac = process.platform === "darwin";

const { releaseURL } = await readDeployment();
const hasNotarization = ["APPLE_API_KEY", "APPLE_ID", "APPLE_KEYCHAIN_PROFILE"].some(
  (name) => process.env[name],
);
if (isMac && !unsigned && !hasNotarization) {
  end(
    "Macs refuse a signed program that Apple hasn't notarized. Please set APPLE_API_KEY, APPLE_API_KEY_ID and APPLE_API_ISSUER, or add --unsigned.",
  );
}

const program = fs.mkdtempSync(path.join(root, "out/package-"));
process.on("exit", () => fs.rmSync(program, { recursive: true, force: true }));
// The packer would take an interruption for its end.
for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"]) process.once(signal, () => process.exit(1));
buildRelease(path.relative(root, program));
const packed = path.join(program, "release");
const options = { program, deployment, releaseURL, unsigned, electron };
try {
  // Only macOS can make a program for macOS.
  for (const system of isMac && !electron ? ["darwin", "win32"] : ["win32"]) {
    for (const processor of ["x64", "arm64"]) {
      await packProgram(system, processor, { ...options, output: path.join(packed, system, processor) });
    }
  }
} catch (error) {
  end(reasonOf(error));
}
// All at once, so that a release which breaks off leaves the former one whole.
fs.cpSync(packed, output, { recursive: true, verbatimSymlinks: true });
console.log(
  electron
    ? `The programs are in ${output}.`
    : `The feed serves ${output} under ${releaseURL}/release/apps/zavik-ai.`,
);

async function readDeployment() {
  if (!fs.existsSync(deployment)) {
    end("Name the cloud that the program is for: npm run package -- --deployment=FILE");
  }
  const { module } = await runnerImport(path.join(root, "contracts/missing-settings.ts"));
  try {
    const settings = JSON.parse(fs.readFileSync(deployment, "utf8"));
    const missing = module.missingSettings(settings);
    if (missing.length > 0) end(`${deployment} lacks ${missing.join(", ")}.`);
    return settings;
  } catch (error) {
    return end(`${deployment} can't be read: ${error.message}`);
  }
}

/** What went wrong, where it isn't a fault of ours, and what to do. */
function reasonOf(error) {
  const url = error.options?.url;
  if (url) {
    return `${url} can't be fetched: ${error.message}. Please package where a network reaches it, or name a mirror in ELECTRON_MIRROR and ELECTRON_BUILDER_BINARIES_MIRROR.`;
  }
  if (error.message.startsWith("wine process failed ENOENT")) {
    return "The installers for Windows are finished with Wine here. Please install it.";
  }
  if (error.code === "ERR_ELECTRON_BUILDER_INVALID_CONFIGURATION") {
    return unsigned ? error.message : `${error.message}. For a release that isn't signed add --unsigned.`;
  }
  throw error;
}

function end(message) {
  console.error(message);
  return process.exit(1);
}
