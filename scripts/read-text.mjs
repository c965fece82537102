import fs from "node:fs";

/** The content of a file, or the empty text where there is none. */
export function readText(file) {
  try {
    return fs.readFileSync(file, "utf8");
  } catch {
    return "";
  }
}
