/** Lets the user pick files, or a folder with all that is in it. */
export function pickFiles(kind: "files" | "folder", take: (files: readonly File[]) => void): void {
  const input = document.createElement("input");
  input.type = "file";
  input.multiple = true;
  input.webkitdirectory = kind === "folder";
  input.addEventListener("change", () => take([...input.files!]));
  input.click();
}
