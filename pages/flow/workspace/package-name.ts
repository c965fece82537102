/**
 * A package's name for an address: the "@" and the "/" of a scoped one stay, as the services expect them. Fails for one that
 * would lead elsewhere.
 */
export function encodePackageName(name: string): string {
  if (name.split("/").some((segment) => /^\.*$/.test(segment)))
    throw new Error(`"${name}" is no package name`);
  return encodeURIComponent(name).replaceAll("%40", "@").replaceAll("%2F", "/");
}
