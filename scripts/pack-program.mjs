import fs from "node:fs";
import path from "node:path";
import { archFromString, build, Platform } from "electron-builder";
import { root } from "./root.mjs";

/** Packs the program for one system and processor: its installers with their feed or, with an Electron given, a folder. */
export async function packProgram(system, processor, options) {
  const { electron, output } = options;
  const targets = Platform.fromString(system).createTarget(
    electron ? "dir" : null,
    archFromString(processor),
  );
  // The packer writes into its configuration, so each one is made anew.
  await build({ projectDir: root, targets, publish: "never", config: configuration(options) });
  // It leaves notes and, beside the installers, what it has unpacked for them.
  for (const entry of fs.readdirSync(output, { withFileTypes: true })) {
    if (entry.name.startsWith("builder-") || (entry.isDirectory() && !electron)) {
      fs.rmSync(path.join(output, entry.name), { recursive: true });
    }
  }
}

/** @returns {import("electron-builder").Configuration} */
function configuration({ program, deployment, releaseURL, unsigned, electron, output }) {
  const notices = [
    { from: path.join(program, "LICENSES.txt"), to: "LICENSES.txt" },
    { from: "NOTICE.md", to: "NOTICE.md" },
  ];
  return {
    appId: "ai.zavik.desktop",
    productName: "Zavik AI",
    artifactName: "zavik-ai-${version}-${arch}.${ext}",
    // By this name, too, the system calls the program: in questions, and in the folder of its profile.
    extraMetadata: { productName: "Zavik AI", description: "Zavik AI", author: "Zavik AI" },
    protocols: { name: "Zavik AI", schemes: ["zavik-ai"] },
    directories: { buildResources: "host/icons", output },
    electronDist: electron,
    files: [
      "package.json",
      "!**/*.map",
      { from: program, to: "out", filter: ["{host,page}/**", "!host/*-chromium.*", "!**/*.map"] },
    ],
    extraResources: [
      { from: deployment, to: "deployment.json" },
      { from: "host/icons", to: "." },
    ],
    npmRebuild: false, // no package has native code
    forceCodeSigning: !unsigned,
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
    win: { target: "nsis", extraFiles: notices },
    mac: {
      target: ["dmg", "zip"], // updates come as zip
      icon: "icon-mac.png",
      category: "public.app-category.productivity",
      entitlements: "host/mac/entitlements.plist",
      entitlementsInherit: "host/mac/entitlements.plist",
      extendInfo: {
        NSMicrophoneUsageDescription: "For voice input.",
        NSLocalNetworkUsageDescription: "To reach the service where it is in your own network.",
      },
      extraResources: [{ from: "host/mac/zh_CN.strings", to: "zh_CN.lproj/InfoPlist.strings" }, ...notices],
      // Macs with Apple's processors start nothing whose signature is broken, as the fuses leave it. "-" is nobody's.
      ...(unsigned && { identity: "-", notarize: false }),
    },
    // The program itself finds its feed through the deployment settings.
    publish: { provider: "generic", url: releaseURL },
  };
}
