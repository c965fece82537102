// `npm run package`: the installers, each with the feed that tells older versions of it.
import fs from "node:fs";
import path from "node:path";
import { parseArgs } from "node:util";
import { build } from "./build.mjs";
import { root } from "./root.mjs";

const { values } = parseArgs({
  options: { deployment: { type: "string", default: "deployment.json" }, unsigned: { type: "boolean" } },
});
const deployment = path.resolve(values.deployment);
if (!fs.existsSync(deployment)) {
  console.error("Name the cloud that the program is for: npm run package -- --deployment=FILE");
  process.exit(1);
}
const { releaseURL } = JSON.parse(fs.readFileSync(deployment, "utf8"));

/** @satisfies {import("electron-builder").Configuration} */
const config = {
  appId: "ai.zavik.desktop",
  productName: "Zavik AI",
  artifactName: "zavik-ai-${version}-${arch}.${ext}",
  extraMetadata: { description: "Zavik AI", author: "Zavik AI" },
  protocols: { name: "Zavik AI", schemes: ["zavik-ai"] },
  directories: { buildResources: "host/icons" },
  files: ["out/{host,page}/**", "!out/host/*-chromium.*", "!**/*.map"],
  extraResources: [
    { from: deployment, to: "deployment.json" },
    { from: "host/icons", to: "." },
    { from: "NOTICE.md", to: "NOTICE.md" },
  ],
  npmRebuild: false, // no package has native code
  forceCodeSigning: !values.unsigned,
  // Nobody shall run other code under the program's name, or read its cookies beside it.
  electronFuses: {
    runAsNode: false,
    enableNodeOptionsEnvironmentVariable: false,
    enableNodeCliInspectArguments: false,
    enableEmbeddedAsarIntegrityValidation: true,
    onlyLoadAppFromAsar: true,
    enableCookieEncryption: true,
    grantFileProtocolExtraPrivileges: false,
  },
  win: { target: "nsis" },
  mac: {
    target: ["dmg", "zip"], // updates come as zip
    icon: "icon-mac.png",
    category: "public.app-category.productivity",
    entitlements: "host/mac/entitlements.plist",
    entitlementsInherit: "host/mac/entitlements.plist",
    extendInfo: { NSMicrophoneUsageDescription: "For voice input." },
    extraResources: [{ from: "host/mac/zh_CN.strings", to: "zh_CN.lproj/InfoPlist.strings" }],
    // Macs with Apple's processors start nothing whose signature is broken, as the fuses leave it. "-" is nobody's.
    ...(values.unsigned && { identity: "-" }),
  },
  // The program itself finds its feed through the deployment settings.
  publish: { provider: "generic", url: releaseURL },
};

// What earlier builds have left there has no place in a release.
for (const name of ["host", "host.built", "page", "pages.built"]) {
  fs.rmSync(path.join(root, "out", name), { recursive: true, force: true });
}
build("host", "pages");

const { Arch, build: pack, Platform } = await import("electron-builder");
// Only macOS can make a program for macOS.
const platforms = process.platform === "darwin" ? [Platform.MAC, Platform.WINDOWS] : [Platform.WINDOWS];
for (const platform of platforms) {
  for (const arch of ["x64", "arm64"]) {
    const output = `out/release/${platform.nodeName}/${arch}`;
    await pack({
      projectDir: root,
      targets: platform.createTarget(null, Arch[arch]),
      publish: "never",
      config: { ...config, directories: { ...config.directories, output } },
    });
  }
}
console.log(`The feed serves out/release under ${releaseURL}/release/apps/zavik-ai.`);
