export type ManifestType = "package" | "flow" | "subflow" | "task" | "slotflow";

/** A manifest as a listing finds it, in a folder of its own. */
export interface ListedManifest {
  /** The folder; of a package with a scope, both folders. */
  readonly name: string;
  readonly path: string;
  readonly text: string;
}

/** The files of packages, read by the model. They answer the newest text: changes that are on their way are laid over. */
export interface PackageFiles {
  /** Fails when the listing can't be had, so that nobody takes it for an empty one. */
  listManifests(directory: string, type: ManifestType): Promise<readonly ListedManifest[]>;
  /** The text of a file, or nothing when there is no such file. Fails when it can't be read. */
  readFile(path: string): Promise<string | undefined>;
  /** The texts of the files beside the manifests, which keep the designers' layouts and comments. */
  readLayouts(packageDir: string): Promise<readonly string[]>;
}
