/** An answer may name thousands, and each may be a film with a player of its own: the others wait until one sees them. */
export const filesAtOnce = 20;
