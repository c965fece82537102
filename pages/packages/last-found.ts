import { openPackageStore } from "#/pages/flow/workspace/registry/package-list";

/** Where the picker keeps what it showed last. */
export const lastFound = openPackageStore("zavik-web-package-panel-list");
