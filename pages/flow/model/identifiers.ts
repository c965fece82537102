/** Stands in references for the package that holds them. */
export const SELF_PACKAGE_NAME = "self";

/** A package in one version: its name and the version, joined by a dash. */
export function makePackageId(name: string, version: string | undefined): string {
  return `${name}-${version || "0.0.0"}`;
}

export function parsePackageId(id: string): {
  readonly packageName: string;
  readonly packageVersion: string | undefined;
} {
  const [, packageName = id, packageVersion] = /^(.*)-(\d+(?:\.\d+){0,2})$/s.exec(id) ?? [];
  return { packageName, packageVersion };
}

/** How a node names the shared block that it runs. */
export function makeBlockResourceName(packageName: string, blockName: string): string {
  return `${packageName || SELF_PACKAGE_NAME}::${blockName}`;
}

export function parseBlockResourceName(name: string): {
  readonly packageName: string;
  readonly blockName: string;
} {
  const [, packageName, blockName] = /(?<=([\w@/.-]+)::)([\w-]+)/.exec(name) ?? [];
  if (packageName && blockName) return { packageName, blockName };
  return { packageName: SELF_PACKAGE_NAME, blockName: name.replaceAll(/[^\w-]/g, "") };
}

/** The name in a reference to a slotflow, which always lies in the same package. */
export function slotflowNameOf(reference: string): string {
  return reference.replace(/^self::/, "");
}

const foldersOfTypes = { flow: "flows", task: "tasks", subflow: "subflows", slotflow: "slotflows" } as const;

/** The manifests of which a package can have many, each in a folder that bears its name. */
export type NamedManifestType = keyof typeof foldersOfTypes;
export const manifestTypes = Object.keys(foldersOfTypes) as readonly NamedManifestType[];

export function manifestFolder(packageDir: string, type: NamedManifestType): string {
  return `${packageDir}/${foldersOfTypes[type]}`;
}

export function manifestPath(packageDir: string, type: NamedManifestType, name: string): string {
  return `${manifestFolder(packageDir, type)}/${name}/${type}.zv.yaml`;
}

export const isManifestPath = (path: string): boolean => path.endsWith(".zv.yaml");

/** The file beside a manifest that keeps its places and comments. */
export function layoutPathOf(manifestPath: string): string {
  const [, folder = "", name] = /^(.*\/)?([^/]+)\.zv\.ya?ml$/s.exec(manifestPath) ?? [];
  if (name === undefined) throw new Error(`Invalid manifest path ${manifestPath}`);
  return `${folder}.${name}.ui.zv.json`;
}

interface ManifestPlace {
  readonly packageDir: string;
  /** The package's folder; of a package with a scope, both. An installed package's is its id. */
  readonly packageFolder: string;
  readonly type: NamedManifestType;
  readonly name: string;
}

const manifestPathPattern = /^(.*[^/])\/(flow|task|subflow|slotflow)s\/([^/]+)\/\2\.zv\.ya?ml$/s;

/** What a path tells of the manifest there; nothing when no manifest lies at such a path. */
export function parseManifestPath(path: string): ManifestPlace | undefined {
  const [, packageDir, type, name] = manifestPathPattern.exec(path) ?? [];
  if (!packageDir || !name) return undefined;
  const [packageFolder] = /(?<![^/])(?:@[^/]+\/)?[^/]+$/.exec(packageDir)!;
  return { packageDir, packageFolder, type: type as NamedManifestType, name };
}
