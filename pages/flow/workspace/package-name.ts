/** A package's name for an address: the "@" and the "/" of a scoped one stay, as the services expect them. */
export function encodePackageName(name: string): string {
  return encodeURIComponent(name).replaceAll("%40", "@").replaceAll("%2F", "/");
}
