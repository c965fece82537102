import { existsSync } from "node:fs";
import { constants, copyFile, mkdir, rm } from "node:fs/promises";
import path from "node:path";
import type { ShellApp } from "./shell/shell";

const legacyFolders = ["Murvo Cat"];

export async function removeLegacyConfigFile({ userDataPath }: ShellApp): Promise<void> {
  await rm(path.join(userDataPath, "deva-diduded.config.json"), { force: true });
}

/** Keeps a user of the older desktop application signed in. Files that are there already stay as they are. */
export async function migrateLegacyCookies({ platform, appDataPath, userDataPath }: ShellApp): Promise<void> {
  const own = path.join(userDataPath, "Network");
  if (platform !== "win32" || existsSync(path.join(own, "Cookies"))) return;
  const legacy = legacyFolders
    .map((name) => path.join(appDataPath, name, "Network"))
    .find((folder) => existsSync(path.join(folder, "Cookies")));
  if (!legacy) return;
  await mkdir(own, { recursive: true });
  for (const name of ["Cookies", "Cookies-journal"]) {
    const from = path.join(legacy, name);
    const to = path.join(own, name);
    if (existsSync(from) && !existsSync(to)) await copyFile(from, to, constants.COPYFILE_EXCL);
  }
}
