/** A block of a package in the registry, whether or not the package is installed. */
interface RegistryBlock {
  /** The package's name and version, such as "image-studio-2.3.0". */
  readonly packageId: string;
  readonly blockType: "task" | "subflow";
  readonly blockName: string;
}

export const registryUriPrefix = "zv-registry://";

export function buildRegistryBlockUri({ packageId, blockType, blockName }: RegistryBlock): string {
  return `${registryUriPrefix}${packageId}/${blockType}s/${blockName}/${blockType}.zv.yaml`;
}

/** Nothing for an address of another shape. */
export function parseRegistryBlockUri(uri: string): RegistryBlock | undefined {
  const segments = uri.replace(registryUriPrefix, "").split("/");
  // The name of a scoped package holds a "/" itself.
  if (segments.length !== 4 && segments.length !== 5) return undefined;
  const [folder, blockName] = segments.slice(-3) as [string, string];
  return {
    packageId: segments.slice(0, -3).join("/"),
    blockType: folder === "tasks" ? "task" : "subflow",
    blockName,
  };
}
