import compareVersions from "semver/functions/compare-loose";

interface PackageVersion {
  readonly packageVersion: string;
  /** Where the package was found. */
  readonly packageStore?: string;
}

/** Which of two finds of one package counts: the newer, and of the same version the one in the local store. */
export function preferNewerPackage<Package extends PackageVersion>(
  candidate: Package,
  current: Package | undefined,
): Package {
  if (!current) return candidate;
  const order = compareVersions(candidate.packageVersion, current.packageVersion);
  return order > 0 || (order === 0 && candidate.packageStore === "local") ? candidate : current;
}
