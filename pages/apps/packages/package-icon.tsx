/** Stands for a package that has no icon of its own. */
export const packageIcon = <i className="i-hugeicons:package" aria-hidden />;
