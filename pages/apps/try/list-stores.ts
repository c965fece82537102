import { forgetFirstPages, openPackageStore } from "#/pages/flow/workspace/registry/package-list";
import { lastFound } from "#/pages/packages/last-found";

/** Where the lists of the page keep what they showed last. */
export const listStores = {
  self: openPackageStore("zavik-web-try-self"),
  starred: openPackageStore("zavik-web-try-starred"),
  favorite: openPackageStore("zavik-web-try-favorite"),
  explore: openPackageStore("zavik-web-try-explore"),
} as const;

/** The registry may have packages that only this user sees. */
export async function forgetTriedPackages(userId: string): Promise<void> {
  const { self, starred, favorite, explore } = listStores;
  await Promise.all([
    ...[self, starred, favorite].map((store) => forgetFirstPages(store, userId)),
    ...[explore, lastFound].map((store) => forgetFirstPages(store)),
  ]);
}
