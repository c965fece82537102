/*
 * Serves update feeds and the programs they name from a folder on disk. A switch publishes a
 * release by filling the folder anew, with one program and one feed for each system and processor.
 * When the folder is missing at the start, a first release with the version 0.0.0 is published, so
 * the routes have something to answer; a folder that exists is left as it is, which keeps its
 * releases over a restart. Requests just read files below that folder.
 */
import { createHash } from "node:crypto";
import { existsSync, mkdirSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { z } from "zod";
import { answerFile, pathWithin } from "./http/files";
import { createRoutes } from "./http/routes";
import type { CloudService, Control } from "./service";

/**
 * The version becomes part of file names and stands unquoted in the feed, so the pattern keeps
 * slashes, spaces and line breaks out: "1.2.3-beta.1" passes, "1.2" and "1.2.3/x" don't.
 */
const releaseSchema = z.strictObject({
  version: z.string().regex(/^\d+\.\d+\.\d+[\w.-]*$/),
  notes: z.string().default("Small things made better."),
  /** Of the program that is downloaded; it can't run. */
  bytes: z.int().positive().default(2_000_000),
});

/** What the updater asks for, by system and processor. */
const builds = [
  { platform: "win32", arch: "x64", feed: "latest.yml", ending: "exe" },
  { platform: "win32", arch: "arm64", feed: "latest.yml", ending: "exe" },
  { platform: "darwin", arch: "x64", feed: "latest-mac.yml", ending: "zip" },
  { platform: "darwin", arch: "arm64", feed: "latest-mac.yml", ending: "zip" },
  { platform: "linux", arch: "x64", feed: "latest-linux.yml", ending: "AppImage" },
  { platform: "linux", arch: "arm64", feed: "latest-linux-arm64.yml", ending: "AppImage" },
];

/** Serves the update feeds from a folder of plain files, where packaged releases can be put as well. */
export function createReleaseService(control: Control, folder: string): CloudService {
  // Registers the switch for later; `publish` runs here at once only when the folder is missing.
  control.fault("release", releaseSchema, (release) => publish(folder, release));
  // Nothing newer than any client, so that a check finds no update.
  if (!existsSync(folder)) publish(folder, releaseSchema.parse({ version: "0.0.0", bytes: 1 }));

  return createRoutes("releases", {
    "GET /release/apps/zavik-ai/*": (request, path) => answerFile(pathWithin(folder, path), request),
  });
}

function publish(folder: string, { version, notes, bytes }: z.output<typeof releaseSchema>): void {
  // `Buffer.alloc` repeats the text until the size is reached and cuts it there, so one byte holds
  // just its first letter. All builds share this content, and therefore one checksum and one size.
  const program = Buffer.alloc(bytes, `ZAVIK AI ${version} `);
  const checksum = createHash("sha512").update(program).digest("base64");
  // Removes all that is in the folder, also releases put there by hand, so that no older version
  // remains beside the new one. With `force`, a missing folder is no error.
  rmSync(folder, { recursive: true, force: true });
  // Both Windows builds name their feed `latest.yml`, and both Mac builds `latest-mac.yml`; a
  // folder for each platform and processor keeps them from overwriting each other.
  for (const { platform, arch, feed, ending } of builds) {
    const name = `zavik-ai-${version}-${arch}.${ending}`;
    mkdirSync(join(folder, platform, arch), { recursive: true });
    writeFileSync(join(folder, platform, arch, name), program);
    // Name and checksum appear twice, in the list of files and at the top level, and have to
    // agree. `JSON.stringify` quotes the notes, so that line breaks and colons in them can't break
    // the YAML.
    const lines = [
      `version: ${version}`,
      "files:",
      `  - url: ${name}`,
      `    sha512: ${checksum}`,
      `    size: ${bytes}`,
      `path: ${name}`,
      `sha512: ${checksum}`,
      `releaseNotes: ${JSON.stringify(notes)}`,
      `releaseDate: ${JSON.stringify(new Date().toISOString())}`,
    ];
    // Written after the program that it names. The calls are synchronous, so this process starts
    // answering no request while the folder is half filled.
    writeFileSync(join(folder, platform, arch, feed), `${lines.join("\n")}\n`);
  }
}
