import { execFile } from "node:child_process";
import { writeFile } from "node:fs/promises";
import { promisify } from "node:util";

/** Tells the system that a file came from the internet, so that it asks before it runs it as a program. */
export async function markFromInternet(filePath: string, platform: NodeJS.Platform): Promise<void> {
  try {
    if (platform === "win32") {
      await writeFile(`${filePath}:Zone.Identifier`, "[ZoneTransfer]\r\nZoneId=3\r\n");
    } else if (platform === "darwin") {
      const seconds = Math.floor(Date.now() / 1000).toString(16);
      const mark = `0081;${seconds};Zavik AI;`;
      await promisify(execFile)("/usr/bin/xattr", ["-w", "com.apple.quarantine", mark, filePath]);
    }
  } catch (error) {
    // Some disks, such as most USB sticks, have no place for such a mark.
    console.warn("[SaveToService] Failed to mark a file as come from the internet:", error);
  }
}
